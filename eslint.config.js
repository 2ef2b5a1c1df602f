const { defineConfig } = require('eslint/config');
const expo = require('eslint-config-expo/flat');

const features = [
  'moments',
  'journal',
  'attendance',
  'enrolment',
  'children',
  'billing',
  'communication',
  'bookings',
  'staff',
  'settings',
];

const refuse = (folders, message) => ({
  group: folders.flatMap((folder) => [`@/${folder}`, `@/${folder}/**`, `**/../${folder}/**`]),
  message,
});
const restrict = (files, patterns) => ({
  files,
  ignores: ['**/*.test.*'],
  rules: { 'no-restricted-imports': ['error', { patterns }] },
});
const native = {
  regex:
    '^(expo-(?!router|image$|status-bar$)|@react-native-async-storage|@react-native-community/netinfo)',
  message: 'Only src/device speaks to the phone.',
};
const homes = refuse(['homes'], 'The homes gather the features; no feature knows them.');

module.exports = defineConfig([
  { ignores: ['dist/**', 'android/**', 'coverage/**', '.expo/**', '.local/**', 'expo-env.d.ts'] },
  expo,
  {
    rules: {
      'import/no-named-as-default-member': 'off',
      'react-hooks/exhaustive-deps': ['warn', { additionalHooks: '^useLoad$' }],
    },
  },
  restrict(
    ['src/{theme,i18n,session,data,ui}/**'],
    [native, refuse([...features, 'homes', 'shell'], 'The base knows no feature.')],
  ),
  restrict(
    ['src/device/**'],
    [refuse([...features, 'homes', 'shell'], 'The base knows no feature.')],
  ),
  // A feature may use what another one offers, but not its small parts.
  ...features.map((feature) =>
    restrict(
      [`src/${feature}/**`],
      [
        native,
        homes,
        {
          regex: `^@/(?!${feature}/)\\w+/parts/`,
          message: 'The small parts of a feature are its own.',
        },
      ],
    ),
  ),
  restrict(['src/{shell,homes,routes}/**'], [native]),
]);
