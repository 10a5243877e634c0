function keepOut(mark: HTMLElement | null) {
  const page = mark?.parentElement;
  if (!page) return;
  page.inert = true;
  return () => {
    page.inert = false;
  };
}

/** The navigator hides the page only from screen readers. `inert` keeps the keyboard out too. */
export const PageBelowSheetMarker = () => <div hidden ref={keepOut} />;
