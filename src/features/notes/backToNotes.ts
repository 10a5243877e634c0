import { screenRoute } from '@/core/navigation';
import { goBack } from '@/shell/goBack';

/** A page of the notes that a link has opened leads on to their list. */
export const backToNotes = () => goBack(screenRoute('CONTENTS_NOTES'));
