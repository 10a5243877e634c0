import type { Persona } from '@/core/contract/records/personas';
import { textsOf } from './personaDrafts';

test('an unedited text does not overwrite a change from another device', () => {
  const draft = {
    key: 'k',
    name: '夜读',
    savedName: '夜读',
    description: '慢慢来。',
    savedDescription: '睡前陪我读完这一页。',
    systemPrompt: '',
  };
  const now = { name: '晨读', description: '天亮以后再读。' } as Persona;
  expect(textsOf(now, draft)).toEqual({ name: '晨读', description: '慢慢来。', systemPrompt: '' });
});
