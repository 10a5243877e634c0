const { defineCommonJSHook } = require('@babel/plugin-transform-modules-commonjs');

/**
 * Metro evaluates a module on first use if only named exports are imported from it. For default and namespace imports, it
 * needs a function that does the same.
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
 * The router sorts its routes at every start, and accepts any fixed order. `localeCompare` would first load the sorting
 * rules of the user's language, which takes longer than the sorting.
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
          // Code that the compiler cannot optimise renders more often, without a warning. The build fails instead, unless
          // that code contains 'use no memo' with the reason.
          'react-compiler': { panicThreshold: 'all_errors' },
          // Tests need the normal order of imports, because imported modules may register hooks like `afterAll`.
          ...(api.env('test') ? {} : { disableImportExportTransform: false, lazyImports: () => false }),
          ...(isWeb && { reanimated: false }),
        },
      ],
    ],
    // Phones run animations on a separate thread, which receives their code as text. Browsers do not need this copy.
    plugins: [
      ...(api.env('test') ? [] : [importWholeModulesLate]),
      ...(isWeb ? [['react-native-worklets/plugin', { omitNativeOnlyData: true }]] : []),
    ],
    overrides: [{ test: (file) => /expo-router.build.fork/.test(file), plugins: [compareWithoutAlphabet] }],
  };
};
