import { uniqueCards } from './wikiCards';

test('a page that appears again with another ID or slug is shown once', () => {
  const card = (id: string, slug: string) => ({ id, slug, title: '', summary: '', pageType: '' });
  const pages = [{ items: [card('1', 'a'), card('2', 'b')] }, { items: [card('2', 'c'), card('3', 'a')] }];
  expect(uniqueCards(pages).map(({ slug }) => slug)).toEqual(['a', 'b']);
});
