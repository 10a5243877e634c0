import './hiddenPage.css';

/** The navigator's own element for a page is three levels above the page's content. */
function markPage(marker: HTMLElement | null) {
  const page = marker?.parentElement?.parentElement?.parentElement;
  if (!page) return;
  page.dataset.hiddenPage = '';
  return () => {
    delete page.dataset.hiddenPage;
  };
}

/** Marks a page that is hidden by another one, for `hiddenPage.css`. */
export const HiddenPageMarker = () => <div hidden ref={markPage} />;
