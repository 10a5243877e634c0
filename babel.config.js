/**
 * The router sorts its routes at every start and is content with any fixed order. `localeCompare` would first load the
 * alphabet of the user's language, which takes longer than the sorting.
 */
const compareWithoutAlphabet = ({ template }) => {
  const comparison = template.expression('(%%a%% < %%b%% ? -1 : %%a%% > %%b%% ? 1 : 0)');
  return {
    visitor: {
      CallExpression(path) {
        const { callee, arguments: others } = path.node;
        if (callee.property?.name !== 'localeCompare') return;
        path.replaceWith(comparison({ a: callee.object, b: others[0] }));
      },
    },
  };
};

module.exports = (api) => {
  const isWeb = api.caller((caller) => caller?.platform === 'web');
  return {
    presets: [
      [
        'babel-preset-expo',
        {
          // A module is evaluated when something first uses it: a start pays for the first screen, not for all of
          // them. Tests are evaluated in order, for what they import may add steps before and after them.
          ...(api.env('test') ? {} : { disableImportExportTransform: false, lazyImports: () => true }),
          ...(isWeb && { reanimated: false }),
        },
      ],
    ],
    // A phone animates on a thread of its own, which is sent the code as text. A browser needs no second copy.
    plugins: isWeb ? [['react-native-worklets/plugin', { omitNativeOnlyData: true }]] : [],
    overrides: [{ test: (file) => /expo-router.build.fork/.test(file), plugins: [compareWithoutAlphabet] }],
  };
};
