import { createContext, type ReactNode, use } from 'react';
import { useColorScheme } from 'react-native';
import { createStore, useStore } from 'zustand';
import { resolveColor } from './primitives/resolveColor';
import {
  type ColorToken,
  type ColorTokenName,
  colorDark,
  colorLight,
  components,
  dynamicType,
  elevation,
  hitTarget,
  motion,
  radius,
  spacing,
  type TypographyRole,
  typographyScale,
} from './primitives/tokens';

export * from './fonts';
export * from './primitives/tokens';

export type Scheme = 'light' | 'dark';
export type ThemePreference = 'system' | Scheme;

export const elevation2Style = elevation[2].android;

export const GOOGLE_BRAND = {
  blue: '#4285F4',
  green: '#34A853',
  yellow: '#FBBC05',
  red: '#EA4335',
  logoTile: '#FFFFFF',
  light: { border: '#747775', background: '#FFFFFF', foreground: '#1F1F1F' },
  dark: { border: '#8E918F', background: '#131314', foreground: '#E3E3E3' },
} as const;

/** Returns the size, line height and weight for a role. They are the same for all scripts. */
export function typography(role: TypographyRole, _script?: 'zhHans' | 'latin') {
  const { size, lineHeight, weight } = typographyScale[role];
  return { fontSize: size, lineHeight, fontWeight: weight };
}

function makeTheme(scheme: Scheme, tokens: Record<ColorTokenName, ColorToken>) {
  const colors = Object.fromEntries(
    Object.entries(tokens).map(([name, token]) => [name, resolveColor(token)]),
  ) as Record<ColorTokenName, string>;
  return {
    scheme,
    colors,
    spacing,
    radius,
    motion,
    elevation,
    hitTarget,
    components,
    dynamicType,
    typography,
  };
}

export type Theme = ReturnType<typeof makeTheme>;

export const lightTheme = makeTheme('light', colorLight);
export const darkTheme = makeTheme('dark', colorDark);
export const themes: Record<Scheme, Theme> = { light: lightTheme, dark: darkTheme };

interface ThemePreferenceState {
  preference: ThemePreference;
  setPreference: (preference: ThemePreference) => void;
}

/** The user's choice. It is not stored: after a restart, the app follows the system again. */
export const themePreferenceStore = createStore<ThemePreferenceState>()((set) => ({
  preference: 'system',
  setPreference: (preference) => set({ preference }),
}));

export const useThemePreference = () => useStore(themePreferenceStore, (state) => state.preference);

export const setThemePreference = (preference: ThemePreference) =>
  themePreferenceStore.getState().setPreference(preference);

/** The scheme that the user or the device has chosen. A `ThemeScope` does not change it. */
export function useResolvedScheme(): Scheme {
  const preference = useThemePreference();
  const device = useColorScheme();
  if (preference !== 'system') return preference;
  return device === 'dark' ? 'dark' : 'light';
}

const ThemeContext = createContext<Theme>(lightTheme);

export const useTheme = () => use(ThemeContext);

export function ThemeProvider({ children }: { children: ReactNode }) {
  return <ThemeContext value={themes[useResolvedScheme()]}>{children}</ThemeContext>;
}

interface ThemeScopeProps {
  scheme?: Scheme;
  forceDark?: boolean;
  children: ReactNode;
}

/** Fixes the scheme of a subtree, for example on screens that are always dark. */
export function ThemeScope({ scheme = 'light', forceDark = false, children }: ThemeScopeProps) {
  return <ThemeContext value={themes[forceDark ? 'dark' : scheme]}>{children}</ThemeContext>;
}
