/** What shows behind the screens while they move. A phone without the system module keeps its colour. */
export async function setAndroidWindowBackground(colour: string): Promise<void> {
  try {
    const { setBackgroundColorAsync } = require('expo-system-ui') as typeof import('expo-system-ui');
    await setBackgroundColorAsync(colour);
  } catch {}
}
