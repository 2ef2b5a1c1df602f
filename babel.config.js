/** Takes each function of date-fns from its own file: the package's index would run all of them. */
const datesByFile = ({ types: t }) => ({
  visitor: {
    ImportDeclaration(path) {
      const { source, specifiers } = path.node;
      if (source.value !== 'date-fns') return;
      path.replaceWithMultiple(
        specifiers.map((one) =>
          t.importDeclaration([one], t.stringLiteral(`date-fns/${one.imported.name}`)),
        ),
      );
    },
  },
});

module.exports = (api) => {
  const isWeb = api.caller((caller) => caller?.platform === 'web');
  if (!isWeb) return { presets: ['babel-preset-expo'], plugins: [datesByFile] };
  return {
    presets: [['babel-preset-expo', { worklets: false }]],
    // A browser has no second thread that would need a copy of the animations' code.
    plugins: [datesByFile, ['react-native-worklets/plugin', { omitNativeOnlyData: true }]],
  };
};
