/**
 * Lays down which folder of src may import from which, and has the linter refuse the rest. The
 * table of features becomes one block of rules for each feature, in which the features not listed
 * for it turn into forbidden paths. refuse makes such a pattern from folder names, and restrict
 * applies a set of patterns to static and late imports alike. For the same rule and file a later
 * block replaces an earlier one, so an exception has to stand after the block that it loosens.
 */
const { defineConfig } = require('eslint/config');
const expo = require('eslint-config-expo/flat');

// Which features each one may use. No two know each other, also not by way of a third.
const uses = {
  contracts: [],
  moments: [],
  communication: [],
  journal: ['moments'],
  children: ['contracts', 'journal', 'moments'],
  billing: ['children'],
  attendance: ['children', 'journal'],
  enrolment: ['billing', 'children'],
  bookings: ['billing'],
  staff: [],
  settings: ['billing', 'staff'],
};
const features = Object.keys(uses);

/**
 * Catches a folder by the alias or by way of parents: for billing, "@/billing/x" and
 * "../../billing" match, while "../billing-old" does not, as a slash or the end must follow the
 * name.
 */
const refuse = (folders, message) => ({
  regex: `^(@|(\\.\\./)*\\.\\.)/(${folders.join('|')})(/|$)`,
  message,
});
/** Late imports keep to the same arrows. */
const restrict = (files, patterns) => ({
  files,
  ignores: ['**/*.test.*'],
  rules: {
    'no-restricted-imports': ['error', { patterns }],
    'no-restricted-syntax': [
      'error',
      ...patterns.map(({ regex, message }) => ({
        selector: `ImportExpression[source.value=/${regex.replaceAll('/', '\\u002F')}/]`,
        message,
      })),
    ],
  },
});
/**
 * Catches "@/ui", ".", "..", "./index" and "../index", while "./Button" passes.
 */
const kitIndex = {
  regex: '^(@/ui|\\.\\.?|(\\.\\./)*(\\./)?index)$',
  message: 'Inside the kit, import the neighbour itself.',
};
/**
 * The lookahead lets expo-router through with its subpaths, but expo-image and expo-status-bar
 * only by their exact names: expo-image-picker is refused.
 */
const native = {
  regex: '^(expo-(?!router|image$|status-bar$)|@react-native-async-storage)',
  message: 'Only src/device speaks to the phone.',
};
const requests = {
  regex: '^(@/|(\\.\\./)+)data/client$',
  message: 'Only src/data asks the backend.',
};
const base = refuse([...features, 'homes', 'shell'], 'The base knows no feature.');
const homes = refuse(['homes'], 'The homes gather the features; no feature knows them.');

module.exports = defineConfig([
  { ignores: ['dist/**', 'android/**', 'coverage/**', '.expo/**', '.local/**', 'expo-env.d.ts'] },
  expo,
  {
    rules: {
      'import/no-named-as-default-member': 'off',
      // The compiler checks the same.
      'import/namespace': 'off',
      'react-hooks/exhaustive-deps': ['warn', { additionalHooks: '^use(Load|Pages)$' }],
    },
  },
  {
    files: ['src/**'],
    ignores: ['**/*.web.*'],
    rules: {
      'no-restricted-globals': [
        'error',
        ...['document', 'localStorage', 'navigator', 'window'].map((name) => ({
          name,
          message: 'A phone has none: keep it to a .web file.',
        })),
      ],
      'no-restricted-properties': [
        'error',
        { property: 'toSorted', message: 'A phone has none: sort a copy.' },
        { object: 'Array', property: 'fromAsync', message: 'A phone has none: collect in a loop.' },
      ],
    },
  },
  restrict(['src/{theme,i18n,session,data}/**'], [native, base]),
  restrict(['src/ui/**'], [native, base, kitIndex, requests]),
  restrict(['src/device/**'], [base]),
  // The kit's index hands out components of features, and loads them late.
  { files: ['src/ui/index.ts'], rules: { 'no-restricted-syntax': 'off' } },
  // A feature may use what others offer, but not their small parts.
  ...features.map((feature) => {
    // Permission is not passed on: bookings may use billing, yet children stays refused for it,
    // although billing itself uses children.
    const others = features.filter((other) => other !== feature && !uses[feature].includes(other));
    return restrict(
      [`src/${feature}/**`],
      [
        native,
        homes,
        requests,
        refuse(others, 'Not among the features that this one uses: see the table above.'),
        {
          regex: `(^@|\\.\\.)/(?!${feature}/)[a-z]+/parts/`,
          message: 'The small parts of a feature are its own.',
        },
      ],
    );
  }),
  restrict(['src/{homes,routes}/**'], [native, requests]),
  restrict(['src/shell/**'], [native]),
]);
