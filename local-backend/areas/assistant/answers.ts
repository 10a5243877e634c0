// Replies of the assistant. Together they contain all the formatting that the app has to render.

const QUIET_EVENING = `先把要做的事放下，再谈安静。可以这样开始：

1. 把手机放到另一个房间，屏幕朝下；
2. 烧一壶水，等它响，不做别的；
3. 坐下来，数十次呼吸，数乱了就从一开始。

**难的不是安静，是不急着结束它。** 如果只有五分钟，就给它五分钟：

- 不评价今天过得好不好
- 不计划明天
- 听见什么，就让它是什么，像[周游](https://quillspire.example/u/zhouyou_walks/)那样

想把它变成习惯，可以写一行提醒：

\`\`\`
21:30  关灯一半，水壶，坐下
\`\`\`

周游写过类似的晚上，可以[去看看他的主页](https://quillspire.example/u/zhouyou_walks/)，或者读读[这篇文章](https://elsewhere.example/evening)。`;

const SHORT = `可以从**一件小事**开始：今天只做一次，明天再做一次。做的时候不想结果，做完了也不打分。

如果中途忘了，\`重新开始\` 就是最好的办法，不需要补上昨天的。`;

const ABOUT_WATER = `水开之前有三个阶段，每个阶段都有它的声音：

- *初沸*，像远处的雨；
- *二沸*，像风穿过松林；
- *三沸*，声音反而小了，这时关火。

等待的时候什么也不用做。**等待本身就是这件事的一部分。**`;

/** Long enough to show whether the app keeps up with the stream. */
const LONG = Array.from({ length: 10_000 }, (_, index) =>
  index % 40 === 39 ? '。\n\n' : index % 8 === 7 ? '**不急**' : '慢慢',
);

const PIECE = /.{1,6}/gsu;

/** The reply, divided into the parts that are streamed. */
export function answerTo(question: string): string[] {
  if (question.includes('很长')) return LONG;
  const text = /[水茶]/.test(question) ? ABOUT_WATER : question.length % 2 === 0 ? QUIET_EVENING : SHORT;
  return text.match(PIECE) ?? [];
}
