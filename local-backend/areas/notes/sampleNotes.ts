/*
 * Builds the notes that the state in noteArea starts with, as flat objects made from groups that
 * share a source. That state gives each one an owner and a time, and createNote fills in what is
 * still missing. The order is therefore data: moving an entry changes its age, and the paging test
 * compares the first 40 texts in this order. Some entries exist for special cases, such as sources
 * that are deleted, recalled or unpublished, an external link, and a note that returns after its
 * deletion.
 */
import type { NoteKind, NoteSourceType } from '@/core/contract/records/notes';
import type { StoredNote } from './storedNote';

/**
 * Only the text is mandatory. An entry that needs nothing else can be a plain string; one with an
 * annotation, another availability or a special flag is written as an object. No entry sets an ID,
 * an owner or a time, since these are given when the state is filled.
 */
type SampleNote = Partial<StoredNote> & Pick<StoredNote, 'body'>;

/**
 * Makes one note for each text, all with the same kind, source type, title and link. A plain
 * string becomes the body: the page '雾' passes two strings and yields two notes with one link. The
 * fields of an object come last, so they can add to the shared values or replace them. An external
 * address also needs linkKind set in its object, because createNote would otherwise mark it as
 * internal.
 */
const from = (
  kind: NoteKind,
  sourceType: NoteSourceType,
  title: string,
  href: string | null,
  ...notes: (string | SampleNote)[]
): SampleNote[] =>
  notes.map((note) => ({
    kind,
    sourceType,
    title,
    href,
    ...(typeof note === 'string' ? { body: note } : note),
  }));

/**
 * Adds the prefix of content pages, so 'wiki/wu' becomes '/contents/wiki/wu'; a path may also
 * carry a chapter as its query. The test of the excerpts selects notes by this prefix, so each
 * text passed here must occur word for word in one of the text files. Highlights whose source
 * cannot be opened call the general helper with a null link instead, and that test leaves them
 * out.
 */
const page = (title: string, path: string, ...notes: (string | SampleNote)[]) =>
  from('highlight', 'page', title, `/contents/${path}`, ...notes);
/**
 * Uses the same kind, source type, title and null link as the defaults of createNote, so these
 * samples look like notes the user writes in the app. The source type 'manual' also makes toNote
 * report that there is no source to resolve.
 */
const own = (...notes: (string | SampleNote)[]) => from('manual_note', 'manual', '手记', null, ...notes);

/** The notes of 林间, newest first. Excerpts of a page repeat its text exactly. */
export const SAMPLE_NOTES: SampleNote[] = [
  ...own({
    body: '今天早上烧水的时候没有看手机。四分钟原来这么长，长到我把窗台擦了一遍，还听见楼上有人在练同一段琴。',
    annotation: '明天再试一次。',
  }),
  ...page('分心', 'wiki/fen-xin', {
    body: '坐下来的这十分钟里，你发现了自己分心二十次，那就是回来了二十次。',
    annotation: '以前我一直数反了。',
  }),
  ...page('止水篇', 'scriptures/zhi-shui', '你不问的时候，就快了。'),
  ...from(
    'comment',
    'comment',
    '周游在「河边十分钟」下的评论',
    '/engagement/archive%3Aq7Rivr-Dusk/comments',
    '我把“没有卖完，也收摊”写在了冰箱上。昨天加班到九点，看了一眼，关电脑回家了。',
  ),
  ...page(
    '听雨：杂念不用扫干净',
    'archive/n1ghtRain-M',
    '雨没有变整齐，是你没有要它整齐。',
    '你不用给它打伞，也不用把它扫干净。你只要在屋子里面。',
  ),
  ...own(
    '想跟妈妈学的三样东西：腌雪里蕻，补袜子，还有她怎么能一边生气一边把汤端得那么稳。',
    '书单\n\n- 雨季茶事（第二遍）\n- 慢慢走\n- 井边记，读给小满听',
  ),
  ...from(
    'message',
    'dm_message',
    '与周游的私信',
    '/messages/zhouyou',
    '桥头那棵柳树发芽了，比去年早四天。你要是这周末来，我们从书店那头走过去。',
  ),
  ...page('听雨选茶', 'ebooks/tea-in-the-rain?chapter=1', '小雨和绿茶都很轻，一说话就散了，所以最好不说话。'),
  ...from('ai_excerpt', 'chat_message', '与 AI 助理的对话', '/chat/quiet-evenings', {
    body: '可以把睡前的一个小时分成三段：前二十分钟收拾，中间二十分钟什么都不安排，最后二十分钟留给灯光和呼吸。中间那一段最容易被别的事占走，所以不妨先把它写在日历上，名字就叫“空着”。如果有一天没有做到，第二天从中间那一段重新开始，而不是从头补起。',
    annotation: '名字改成“不在”。',
  }),
  ...page('旧钟', 'wiki/jiu-zhong', '师傅听了一会儿，说它没有坏，只是走得有自己的道理。'),
  ...own({
    body: '给阳台上的薄荷写的说明（交给来帮忙浇水的阿清）：\n\n它喝得多，说得少。早上一杯水，从盆边慢慢倒，不要浇在叶子上。太阳转到西墙的时候，把它往里挪一块砖的距离。叶子要是耷拉下来，先别慌，它只是在等你。要是长得太高，就剪下最上面的两节，插在杯子里，过一个星期又是一棵。\n\n剪下来的叶子可以泡茶，两片就够，第三片会抢话。\n\n如果下雨，请把它端到雨里去。它喜欢听雨，我们一般站在门口陪它听一会儿，五分钟，十分钟，都行。\n\n我星期天晚上回来。冰箱里有西瓜，井水镇过的那种做不到，冰箱的也凑合。',
  }),
  ...page(
    '守株待兔：兔子没有再来的那些天',
    'archive/yuyan-00001',
    '好运气来过一次，我们就以为它认识路。其实它只是路过。',
  ),
  ...from('message', 'inbox_message', '系统通知', '/inbox/welcome', {
    body: '欢迎来到这里。划选任何一段正文，都可以存为摘录；它会留在「内容」的「摘录与笔记」里，只有你自己看得见。',
  }),
  ...page('陶杯', 'wiki/tao-bei', '喝茶的时候，拇指总会自己找到那个地方，像走到一扇认识的门前。'),
  ...page('空碗篇', 'scriptures/kong-wan', '碗里还是从前的水。'),
  ...from('comment', 'comment', '一条已经删除的评论', null, {
    body: '走慢了以后，我才知道我们小区有三只橘猫，不是一只跑得很快的橘猫。',
    annotation: '原来的评论已经不在了，幸好留了一份。',
    availability: 'deleted',
  }),
  ...page('脚步的算术', 'ebooks/walking-slowly?chapter=2', '吸气，走三步；呼气，走四步。'),
  ...own('“忙”和“忘”都是心和亡，只是一个把心放在旁边，一个把心压在下面。'),
  ...page('雾', 'wiki/wu', '没有人在雾里看见过整条路，可是大家都走到了。', '船夫不怕雾，他听。'),
  ...from(
    'ai_excerpt',
    'chat_message',
    '与 AI 助理的对话',
    '/chat/tea-and-water',
    '水温差十度，绿茶就会从“清”变成“苦”。如果手边没有温度计，开盖等一分半钟，大约就降到了八十五度。',
  ),
  ...page('等水开：七分半钟里的一场谈话', 'archive/kettle-7m30', '你看，水还没有热，人先热起来了。'),
  ...from('highlight', 'page', '一篇撤回的文章', null, {
    body: '安静不是没有声音，是没有一个声音想赢。',
    availability: 'recalled',
  }),
  ...from('message', 'dm_message', '与阿清的私信', '/messages/aqing', {
    body: '薄荷浇了，西瓜也吃了。它今天长了两片新叶子，我替你跟它说了晚安。',
    annotation: '回来要请她喝茶。',
  }),
  ...own('复盘：一个星期里有四天在十一点以前关了灯。没有关的三天，都是因为“再看一个”。'),
  ...page(
    '打水',
    'ebooks/notes-by-the-well/1',
    '有很多事情是这样的，你用力的时候，它不肯；你等它一下，它自己就来了。',
  ),
  ...page(
    '扫叶经',
    'scriptures/sao-ye',
    '后来小徒弟每天扫，扫到哪里，哪里就干净。后面落下来的，是后面的事。',
  ),
  ...from('highlight', 'page', '一本正在修订的书', null, {
    body: '信写完了不寄，压在台灯下面，第二天晚上再拿出来看。',
    availability: 'temporarily_unavailable',
  }),
  ...from(
    'comment',
    'comment',
    '沈默在「倒茶的时候，眼睛看哪里」下的评论',
    '/engagement/archive%3ATea4Two_x9k/comments',
    '按老师说的看水线，第一次没有倒到桌子上。我太太问我是不是换了茶壶。',
  ),
  ...own({
    body: '这一条删不掉。',
    annotation: '它被放进了一份共享的清单里，删除以后会自己回来。',
    returnsWhenDeleted: true,
  }),
  ...page(
    '留白',
    'wiki/liu-bai',
    '一天的安排也是这样：排到七分，剩下三分给下雨、给电话、给忽然想多坐一会儿的自己。',
  ),
  ...page(
    '塞翁失马：邻居来了四次',
    'archive/yuyan-00017',
    '他不懂什么祸福，他只是觉得，隔壁有事，该过去坐坐。',
  ),
  ...from('ai_excerpt', 'chat_message', '与 AI 助理的对话', '/chat/letter', {
    body: '信的开头不必解释为什么这么久没有联系。可以从一件小事写起，比如“今天路过你以前住的那条街，面馆还在”。',
  }),
  ...own(
    '问自己：如果今天只能做完一件事，是哪一件？\n\n答：给爸爸打电话。\n\n再问：那为什么排在第六？',
    '木匠说，好的榫头不是敲进去的，是让进去的。',
  ),
  ...page('从书店走到桥头', 'archive/wa1k-Slow_7', '路当然没有变，是我们不再把它只当成中间的那一段了。'),
  ...from('message', 'inbox_message', '活动通知', '/inbox/river-walk', {
    body: '三月二十八日傍晚，河边散步，从书店门口出发，走到桥头为止。不用报名，下雨也走。',
  }),
  ...page('河灯', 'wiki/he-deng', '他们说，灯走到这里，话就带到了。'),
  ...from('highlight', 'page', '别处的一篇博客', 'https://blog.quillspire.example/on-walking', {
    body: '走路是把一个地方慢慢念出来。',
    linkKind: 'external',
  }),
  ...page('窗边', 'ebooks/five-quiet-minutes?chapter=3', '云不用好看。车不用少。天也不用晴。'),
  ...from('comment', 'comment', '一条未公开的评论', null, {
    body: '看完就把手机扣在桌上了，谢谢。',
    availability: 'unpublished',
  }),
  ...own('小满今天问：影子下雨的时候去哪里了？我说我也不知道，我们等太阳出来问问它。'),
  ...page('磨镜篇', 'scriptures/mo-jing', '他说：什么也不多，只是不少了。'),
  ...from(
    'ai_excerpt',
    'chat_message',
    '与 AI 助理的对话',
    '/chat/morning',
    '早晨的练习不必凑满五分钟。一次完整的呼气，只要你在场，就算数。',
  ),
  ...own('搬家清单的最后一行：窗台上的三颗石子，不要装箱，放口袋里。'),
  ...page('泡茶的次序', 'wiki/pao-cha', {
    body: '泡茶没有秘诀，只有次序。',
    annotation: '第一条摘录。',
  }),
];
