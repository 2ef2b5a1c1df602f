export { JournalGroupScreen as default } from '@/journal/JournalGroupScreen';
