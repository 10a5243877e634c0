const { defineCommonJSHook } = require('@babel/plugin-transform-modules-commonjs');

/**
 * Metro evaluates a module late when single names are imported from it. Where the whole module or its default is, it
 * needs a function that does so.
 */
const importWholeModulesLate = () => ({
  pre() {
    defineCommonJSHook(this.file, {
      getWrapperPayload: (_source, { interop, reexportAll }) =>
        interop !== 'none' && !reexportAll ? 'lazy/function' : null,
    });
  },
});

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
          // What the compiler cannot read draws itself anew each time, and nothing would tell. Such code says
          // 'use no memo', and why.
          'react-compiler': { panicThreshold: 'all_errors' },
          // Tests are evaluated in order, for what they import may add steps before and after them.
          ...(api.env('test') ? {} : { disableImportExportTransform: false, lazyImports: () => false }),
          ...(isWeb && { reanimated: false }),
        },
      ],
    ],
    // A phone animates on a thread of its own, which is sent the code as text. A browser needs no second copy.
    plugins: [
      ...(api.env('test') ? [] : [importWholeModulesLate]),
      ...(isWeb ? [['react-native-worklets/plugin', { omitNativeOnlyData: true }]] : []),
    ],
    overrides: [{ test: (file) => /expo-router.build.fork/.test(file), plugins: [compareWithoutAlphabet] }],
  };
};
