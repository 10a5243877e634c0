import { useEffect } from 'react';
import { useStore } from 'zustand';
import { createDeviceRecord } from '@/core/storage/deviceRecord';
import { DEVICE_KEYS } from '@/core/storage/keys';
import { updatePreferences } from '@/features/me/updatePreferences';
import {
  DEFAULT_READER_SETTINGS,
  isReaderTextColorCompatible,
  nearestOption,
  normalizeReaderSettings,
  READER_CUSTOM_FONT_ID,
  READER_FONT_SIZE_OPTIONS,
  READER_LETTER_SPACING_OPTIONS,
  READER_LINE_HEIGHT_OPTIONS,
} from './readerSettings';
import type { ReaderSettings } from './settings';

export const readerSettingsStore = createDeviceRecord<ReaderSettings>({
  key: DEVICE_KEYS.readerSettings,
  empty: DEFAULT_READER_SETTINGS,
  read: normalizeReaderSettings,
  former: {
    key: DEVICE_KEYS.formerReaderSettings,
    // What the user has chosen in this version of the app has priority over the settings of an older one.
    merge: (stored, value) => (value === DEFAULT_READER_SETTINGS ? normalizeReaderSettings(stored) : value),
  },
});

export function useReaderSettings<Selected>(selector: (settings: ReaderSettings) => Selected): Selected {
  useEffect(() => {
    readerSettingsStore.load();
  }, []);
  return useStore(readerSettingsStore, ({ value }) => selector(value));
}

const set = (change: (settings: ReaderSettings) => Partial<ReaderSettings>) =>
  readerSettingsStore.change((settings) => ({ ...settings, ...change(settings) }));

/** A choice takes effect at once and is stored on the device. Numbers are changed to the nearest option. */
export const chooseReaderSetting = {
  fontSize: (size: number) =>
    set(({ fontSize }) => ({ fontSize: nearestOption(READER_FONT_SIZE_OPTIONS, size, fontSize) })),
  lineHeight: (ratio: number) =>
    set(({ lineHeight }) => ({ lineHeight: nearestOption(READER_LINE_HEIGHT_OPTIONS, ratio, lineHeight) })),
  letterSpacing: (spacing: number) =>
    set(({ letterSpacing }) => ({
      letterSpacing: nearestOption(READER_LETTER_SPACING_OPTIONS, spacing, letterSpacing),
    })),
  pageWidth: (pageWidth: ReaderSettings['pageWidth']) => set(() => ({ pageWidth })),
  alignment: (alignment: ReaderSettings['alignment']) => set(() => ({ alignment })),
  /** Also resets a text colour that is unreadable on the new background. */
  background: (background: ReaderSettings['background']) =>
    set(({ textColor }) => ({
      background,
      textColor: isReaderTextColorCompatible(background, textColor) ? textColor : 'auto',
    })),
  textColor: (textColor: ReaderSettings['textColor']) =>
    set(({ background }) => ({
      textColor: isReaderTextColorCompatible(background, textColor) ? textColor : 'auto',
    })),
};

/**
 * The font is always stored on the device. Only the custom font is also sent to the account, and a failure there
 * changes nothing here.
 */
export async function selectReaderFont(fontId: ReaderSettings['fontId'], isSignedIn: boolean): Promise<void> {
  await set(() => ({ fontId, fontSelection: 'explicit' }));
  if (isSignedIn && fontId === READER_CUSTOM_FONT_ID) {
    await updatePreferences({ readerFont: fontId }).catch(() => {});
  }
}
