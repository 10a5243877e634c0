const CHINESE = /[\u2e80-\u9fff\uf900-\ufaff]/;

/** Android stretches only spaces. In a Chinese line, that leaves a gap beside each foreign word. */
export const canJustify = (text: string): boolean => !CHINESE.test(text);
