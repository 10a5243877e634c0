export interface ScriptRun {
  text: string;
  script: 'zhHans' | 'latin';
}

// Radicals, CJK punctuation, kana, unified and compatibility ideographs, full-width and half-width forms.
const CJK = '\u2E80-\u2FDF\u3000-\u30FF\u3400-\u4DBF\u4E00-\u9FFF\uF900-\uFAFF\uFF00-\uFFEF';
const RUNS = new RegExp(`([${CJK}]+)|[^${CJK}]+`, 'g');

/** Splits a text where Chinese or Japanese writing begins and ends. */
export const splitScriptRuns = (text: string): ScriptRun[] =>
  Array.from(text.matchAll(RUNS), ([run, cjk]) => ({ text: run, script: cjk ? 'zhHans' : 'latin' }));
