import { screenRoute } from '@/core/navigation';
import { goBack } from '@/shell/goBack';

/** Back from an assistant, which a link may have opened. */
export const leaveForDirectory = () => goBack(screenRoute('PERSONA_DIRECTORY'));
