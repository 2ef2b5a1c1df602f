// Modules run when they are first used, and the first component needs its texts.
import '@/i18n';

import 'expo-router/entry';
