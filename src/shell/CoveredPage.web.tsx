import './coveredPage.css';

/** The navigator's own element for a page is three levels above the page's content. */
function cover(mark: HTMLElement | null) {
  const page = mark?.parentElement?.parentElement?.parentElement;
  if (!page) return;
  page.dataset.covered = '';
  return () => {
    delete page.dataset.covered;
  };
}

/** Marks a page that is hidden by another one, for `coveredPage.css`. */
export const CoveredPage = () => <div hidden ref={cover} />;
