export { JournalDetailScreen as default } from '@/journal/JournalDetailScreen';
