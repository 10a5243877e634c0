/**
 * Turns the pages of the open reader, and counts flaws in the layout of their text. It runs in the browser, so it cannot
 * use anything outside of this function.
 *
 * @param {number} mostPages
 * @param {number} loose lines that are stretched by more than this share are counted as loose
 */
export async function readPages(mostPages, loose) {
  const SAFETY = 28;
  const viewport = document.querySelector('[data-testid="reader-page-viewport"]');
  const counter = document.querySelector('[data-testid="reader-page-a11y-actions"]');
  const next = document.querySelector('[aria-label="下一页"]');
  const rest = () => new Promise((resolve) => setTimeout(resolve, 50));
  const isJustified = (element) => getComputedStyle(element).textAlign === 'justify';

  /** The start of each line in the text, and its position on the screen. */
  function linesOf(element) {
    const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
    const range = document.createRange();
    const lines = [];
    let index = 0;
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
      for (let at = 0; at < node.length; at += 1) {
        range.setStart(node, at);
        range.setEnd(node, at + 1);
        const box = range.getBoundingClientRect();
        if (box.width === 0) continue;
        const line = lines.at(-1);
        if (!line || (box.top + box.bottom) / 2 > line.bottom) {
          lines.push({ start: index + at, left: box.left, right: box.right, bottom: box.bottom });
        } else if (node.data[at].trim()) {
          line.right = Math.max(line.right, box.right);
        }
      }
      index += node.length;
    }
    return lines;
  }

  /** The lines of the text, followed by the HTML in `more`, as they are without justification. */
  function naturalLines(element, beside, more = '') {
    const copy = element.cloneNode(true);
    copy.insertAdjacentHTML('beforeend', more);
    Object.assign(copy.style, {
      position: 'absolute',
      inset: '0 0 auto',
      textAlign: 'left',
      textAlignLast: 'auto',
    });
    beside.after(copy);
    const lines = linesOf(copy);
    copy.remove();
    return lines;
  }

  const found = { pages: 0, wrongBreaks: 0, short: 0, lines: 0, loose: 0 };
  /** The first part of a paragraph that continues on the next page. */
  let begun = null;
  for (;;) {
    const texts = [...viewport.querySelectorAll('*')].filter(
      (element) =>
        isJustified(element) &&
        !isJustified(element.parentElement) &&
        !element.closest('[aria-hidden="true"]'),
    );
    found.pages += 1;
    for (const element of texts) {
      const lines = naturalLines(element, element);
      const text = element.textContent;
      found.lines += lines.length;
      found.loose += lines.filter(({ left, right }, index) => {
        const end = lines[index + 1]?.start;
        const isPulled = end ? text[end - 1] !== '\n' : getComputedStyle(element).textAlignLast === 'justify';
        return isPulled && element.clientWidth / (right - left) > 1 + loose;
      }).length;
    }
    if (begun) {
      // Laid out as one paragraph, the two parts must have a line break where the page ended.
      const rest = viewport.querySelector('[dir]:not([aria-hidden])');
      const lines = naturalLines(begun, rest, rest.innerHTML);
      if (!lines.some(({ start }) => start === begun.textContent.length)) found.wrongBreaks += 1;
    }

    const last = texts.at(-1);
    const style = last && getComputedStyle(last);
    begun = style?.textAlignLast === 'justify' ? last.cloneNode(true) : null;
    if (begun) {
      const room = viewport.getBoundingClientRect().bottom - SAFETY - last.getBoundingClientRect().bottom;
      if (room >= 2 * Number.parseFloat(style.lineHeight)) found.short += 1;
    }

    if (found.pages === mostPages || next.ariaDisabled === 'true') return found;
    const page = counter.ariaValueNow;
    next.click();
    while (counter.ariaValueNow === page) await rest();
    // The button is updated a moment after the page.
    await rest();
  }
}
