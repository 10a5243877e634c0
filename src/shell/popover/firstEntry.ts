import { createContext, type RefCallback, useContext } from 'react';
import type { View } from 'react-native';

/** Where a menu hears of its entries: the first has the focus when it opens. */
export const FirstEntry = createContext<RefCallback<View> | undefined>(undefined);

/** The ref of everything that can be pressed in a menu. */
export const useMenuEntry = () => useContext(FirstEntry);
