const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
// These are built into the code: without this the next build would take them from the cache.
config.cacheVersion = [
  process.env.SUPABASE_URL,
  process.env.SUPABASE_ANON_KEY,
  process.env.CONSOLE_URL,
].join(' ');
// A module runs when it is first used, not at the start.
config.transformer.getTransformOptions = async () => ({ transform: { inlineRequires: true } });

module.exports = config;
