export { JournalScreen as default } from '@/journal/JournalScreen';
