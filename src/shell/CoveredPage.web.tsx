import './coveredPage.css';

/** The navigator's own element around a page stands three above what the page draws. */
function cover(mark: HTMLElement | null) {
  const page = mark?.parentElement?.parentElement?.parentElement;
  if (!page) return;
  page.dataset.covered = '';
  return () => {
    delete page.dataset.covered;
  };
}

/** Stands in a page that another one covers, and marks it for the style sheet. */
export const CoveredPage = () => <div hidden ref={cover} />;
