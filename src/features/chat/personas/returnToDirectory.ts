import { screenRoute } from '@/core/navigation';
import { goBack } from '@/shell/goBack';

/** Returns to the list of personas, even if a link has opened this page. */
export const returnToDirectory = () => goBack(screenRoute('PERSONA_DIRECTORY'));
