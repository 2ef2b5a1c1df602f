export { JournalFormScreen as default } from '@/journal/JournalFormScreen';
