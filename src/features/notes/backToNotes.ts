import { screenRoute } from '@/core/navigation';
import { goBack } from '@/shell/goBack';

/** Goes back. From a page that was opened by a link, goes to the list of notes. */
export const backToNotes = () => goBack(screenRoute('CONTENTS_NOTES'));
