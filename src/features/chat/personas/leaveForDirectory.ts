import { screenRoute } from '@/core/navigation';
import { goBack } from '@/shell/goBack';

/** Returns to the list of assistants, even if a link has opened this page. */
export const leaveForDirectory = () => goBack(screenRoute('PERSONA_DIRECTORY'));
