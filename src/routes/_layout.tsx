/*
 * Hands the router the root layout and, through its settings, ScreenFailure as the error boundary
 * for screens.
 */
import { ScreenFailure } from '@/shell/ScreenFailure';

export { RootLayout as default } from '@/shell/RootLayout';
export const unstable_settings = { screenErrorBoundary: ScreenFailure };
