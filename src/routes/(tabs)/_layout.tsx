export { TabsLayout as default } from '@/homes/TabsLayout';
