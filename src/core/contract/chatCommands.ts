/*
 * Fixed display texts for the assistant's commands, looked up first by language and then by
 * command name. Each language entry holds one heading for the command panel plus a title and a
 * description for each command. Both levels of keys come from imported types, so a new language or
 * command does not compile until its texts are filled in here. Wording can differ even between
 * related entries: "summarize" promises Markdown in zh-Hans but a code block that is easy to copy
 * in zh-Hant. A separate, shorter list names the three languages used for the commands under
 * content pages.
 */
import type { ChatCommandName } from './chatCommandNames';
import type { SupportedLanguage } from './languages';

/**
 * The command keys follow ChatCommandName, so adding a name such as "shorten" to
 * CHAT_COMMAND_NAMES makes every language entry an error until it has a title and a description
 * for it. The panel heading sits beside the commands under its own key, which has two effects. No
 * command may be called "panelTitle", since that key would have to be a string and an object at
 * once. Looping over the keys of a language entry also yields "panelTitle", so take the commands
 * from CHAT_COMMAND_NAMES instead. Readonly in the table's type reaches the language and command
 * keys, but not the title and description inside a command.
 */
type ChatCommandTexts = { panelTitle: string } & Record<
  ChatCommandName,
  { title: string; description: string }
>;

/**
 * The descriptions of "summarize" do not mean the same in all languages: some promise rendered Markdown, and the others
 * a code block that is easy to copy. They are part of the contract, so do not align them.
 */
export const CHAT_COMMAND_LOCALES: Readonly<Record<SupportedLanguage, Readonly<ChatCommandTexts>>> = {
  bn: {
    panelTitle: 'দ্রুত কমান্ড',
    summarize: { title: 'সারাংশ', description: 'এই কথোপকথনের সারাংশ সহজে কপি করা যায় এমন একটি কোড ব্লকে তৈরি করুন।' },
    'key-points': { title: 'মূল বিষয়', description: 'এই কথোপকথনের সবচেয়ে গুরুত্বপূর্ণ ভাবনাগুলো তুলে আনুন।' },
    'action-items': { title: 'করণীয়', description: 'কথোপকথনটিকে সুনির্দিষ্ট পরবর্তী পদক্ষেপে রূপ দিন।' },
    explain: { title: 'সহজ ব্যাখ্যা', description: 'আগের উত্তরটি আরও সহজ ভাষায় বুঝিয়ে দিন।' },
    translate: { title: 'অনুবাদ', description: 'আগের উত্তরটি আপনার বেছে নেওয়া উত্তরের ভাষায় অনুবাদ করুন।' },
    sources: { title: 'উৎস গুছিয়ে নিন', description: 'এই কথোপকথনে উল্লেখ করা উৎস ও লিংকগুলো একত্র করুন।' },
  },
  bo: {
    panelTitle: 'མགྱོགས་མྱུར་བཀའ་བརྡ།',
    summarize: { title: 'གླེང་མོལ་སྙིང་བསྡུས།', description: 'གླེང་མོལ་འདི་འདྲ་བཤུས་བྱེད་སླ་བའི་ཨང་རྟགས་སྒྲོམ་ཞིག་ཏུ་སྙིང་བསྡུས་བྱེད།' },
    'key-points': { title: 'གནད་དོན་གཙོ་བོ།', description: 'གླེང་མོལ་ནང་གི་བསམ་ཚུལ་གལ་ཆེ་ཤོས་རྣམས་འདོན།' },
    'action-items': { title: 'བྱ་དགོས་པའི་ལས་དོན།', description: 'གླེང་མོལ་འདི་གོམ་པ་རྗེས་མ་གསལ་པོར་བསྒྱུར།' },
    explain: { title: 'སླ་བོར་འགྲེལ་བཤད།', description: 'ལན་སྔོན་མ་དེ་གོ་སླ་བའི་སྐད་ཀྱིས་འགྲེལ་བཤད་བྱེད།' },
    translate: { title: 'ལན་ཡིག་སྒྱུར།', description: 'ལན་སྔོན་མ་དེ་ཁྱེད་ཀྱིས་བདམས་པའི་ལན་གྱི་སྐད་ཡིག་ཏུ་སྒྱུར།' },
    sources: { title: 'ཁུངས་ཕྱོགས་བསྡུས།', description: 'གླེང་མོལ་འདིའི་ནང་བརྗོད་པའི་ཁུངས་དང་སྦྲེལ་ཐག་རྣམས་ཕྱོགས་བསྡུས་བྱེད།' },
  },
  en: {
    panelTitle: 'Commands',
    summarize: { title: 'Summarize', description: 'Summarize this session as clear, rendered Markdown.' },
    'key-points': { title: 'Key points', description: "Extract the conversation's most important ideas." },
    'action-items': { title: 'Action items', description: 'Turn the conversation into concrete next steps.' },
    explain: { title: 'Explain simply', description: 'Explain the previous response in simpler language.' },
    translate: {
      title: 'Translate',
      description: 'Translate the previous response into your selected language.',
    },
    sources: {
      title: 'Organize sources',
      description: 'Collect the sources and links mentioned in this session.',
    },
  },
  hi: {
    panelTitle: 'त्वरित कमांड',
    summarize: { title: 'सारांश', description: 'इस बातचीत का सारांश आसानी से कॉपी होने वाले कोड ब्लॉक में बनाएँ।' },
    'key-points': { title: 'मुख्य बातें', description: 'इस बातचीत के सबसे महत्वपूर्ण विचार निकालें।' },
    'action-items': { title: 'आगे के काम', description: 'बातचीत को ठोस अगले कदमों में बदलें।' },
    explain: { title: 'सरल व्याख्या', description: 'पिछले उत्तर को और सरल भाषा में समझाएँ।' },
    translate: { title: 'अनुवाद', description: 'पिछले उत्तर का अनुवाद आपकी चुनी हुई उत्तर भाषा में करें।' },
    sources: { title: 'स्रोत सहेजें', description: 'इस बातचीत में आए स्रोत और लिंक एक जगह इकट्ठा करें।' },
  },
  id: {
    panelTitle: 'Perintah cepat',
    summarize: {
      title: 'Ringkas',
      description: 'Ringkas percakapan ini dalam blok kode yang mudah disalin.',
    },
    'key-points': { title: 'Poin penting', description: 'Ambil gagasan terpenting dari percakapan ini.' },
    'action-items': {
      title: 'Langkah tindakan',
      description: 'Ubah percakapan ini menjadi langkah berikutnya yang konkret.',
    },
    explain: {
      title: 'Jelaskan dengan sederhana',
      description: 'Jelaskan jawaban sebelumnya dengan bahasa yang lebih sederhana.',
    },
    translate: {
      title: 'Terjemahkan',
      description: 'Terjemahkan jawaban sebelumnya ke bahasa balasan pilihan Anda.',
    },
    sources: {
      title: 'Rapikan sumber',
      description: 'Kumpulkan sumber dan tautan yang disebutkan dalam percakapan ini.',
    },
  },
  ja: {
    panelTitle: 'コマンド',
    summarize: { title: '会話を要約', description: 'この会話を読みやすい Markdown の要約にまとめます。' },
    'key-points': { title: '要点を抽出', description: 'この会話で最も重要な考えを抜き出します。' },
    'action-items': { title: '次の行動を整理', description: '会話を具体的な次のステップに落とし込みます。' },
    explain: { title: 'やさしく説明', description: '直前の回答をもっとわかりやすい言葉で説明します。' },
    translate: { title: '回答を翻訳', description: '直前の回答を、選択した返信言語に翻訳します。' },
    sources: { title: '出典を整理', description: 'この会話に出てきた出典とリンクをまとめます。' },
  },
  km: {
    panelTitle: 'ពាក្យបញ្ជារហ័ស',
    summarize: { title: 'សង្ខេប', description: 'សង្ខេបការសន្ទនានេះក្នុងប្លុកកូដដែលងាយចម្លង។' },
    'key-points': { title: 'ចំណុចសំខាន់ៗ', description: 'ដកស្រង់គំនិតសំខាន់បំផុតពីការសន្ទនានេះ។' },
    'action-items': { title: 'កិច្ចការត្រូវធ្វើ', description: 'បម្លែងការសន្ទនាទៅជាជំហានបន្ទាប់ជាក់លាក់។' },
    explain: { title: 'ពន្យល់ឱ្យងាយយល់', description: 'ពន្យល់ចម្លើយមុនដោយភាសាសាមញ្ញជាងមុន។' },
    translate: { title: 'បកប្រែ', description: 'បកប្រែចម្លើយមុនទៅជាភាសាឆ្លើយតបដែលអ្នកបានជ្រើសរើស។' },
    sources: { title: 'រៀបចំប្រភព', description: 'ប្រមូលប្រភព និងតំណដែលបានលើកឡើងក្នុងការសន្ទនានេះ។' },
  },
  ko: {
    panelTitle: '빠른 명령',
    summarize: { title: '대화 요약', description: '이 대화를 깔끔한 Markdown 요약으로 정리합니다.' },
    'key-points': { title: '핵심 정리', description: '이 대화에서 가장 중요한 생각을 뽑아냅니다.' },
    'action-items': { title: '할 일 정리', description: '대화를 구체적인 다음 단계로 정리합니다.' },
    explain: { title: '쉽게 설명', description: '이전 답변을 더 쉬운 말로 설명합니다.' },
    translate: { title: '답변 번역', description: '이전 답변을 선택한 답변 언어로 번역합니다.' },
    sources: { title: '출처 정리', description: '이 대화에서 언급된 출처와 링크를 모읍니다.' },
  },
  lo: {
    panelTitle: 'ຄຳສັ່ງດ່ວນ',
    summarize: { title: 'ສະຫຼຸບ', description: 'ສະຫຼຸບການສົນທະນານີ້ເປັນບລັອກໂຄດທີ່ສຳເນົາໄດ້ງ່າຍ.' },
    'key-points': { title: 'ປະເດັນສຳຄັນ', description: 'ດຶງແນວຄິດທີ່ສຳຄັນທີ່ສຸດອອກຈາກການສົນທະນານີ້.' },
    'action-items': { title: 'ສິ່ງທີ່ຕ້ອງເຮັດ', description: 'ປ່ຽນການສົນທະນາໃຫ້ເປັນຂັ້ນຕອນຕໍ່ໄປທີ່ຊັດເຈນ.' },
    explain: { title: 'ອະທິບາຍງ່າຍໆ', description: 'ອະທິບາຍຄຳຕອບກ່ອນໜ້າດ້ວຍພາສາທີ່ເຂົ້າໃຈງ່າຍກວ່າ.' },
    translate: { title: 'ແປຄຳຕອບ', description: 'ແປຄຳຕອບກ່ອນໜ້າເປັນພາສາຕອບກັບທີ່ທ່ານເລືອກ.' },
    sources: { title: 'ຮວບຮວມແຫຼ່ງທີ່ມາ', description: 'ຮວບຮວມແຫຼ່ງທີ່ມາ ແລະ ລິ້ງທີ່ກ່າວເຖິງໃນການສົນທະນານີ້.' },
  },
  mn: {
    panelTitle: 'Түргэн команд',
    summarize: {
      title: 'Хураангуйлах',
      description: 'Энэ яриаг хуулахад хялбар кодын блок болгон хураангуйлна.',
    },
    'key-points': { title: 'Гол санаа', description: 'Ярианы хамгийн чухал санаануудыг ялгаж гаргана.' },
    'action-items': { title: 'Хийх ажил', description: 'Яриаг тодорхой дараагийн алхмууд болгоно.' },
    explain: { title: 'Энгийнээр тайлбарлах', description: 'Өмнөх хариултыг илүү энгийн үгээр тайлбарлана.' },
    translate: {
      title: 'Орчуулах',
      description: 'Өмнөх хариултыг таны сонгосон хариултын хэл рүү орчуулна.',
    },
    sources: {
      title: 'Эх сурвалж цэгцлэх',
      description: 'Энэ ярианд дурдсан эх сурвалж, холбоосыг нэгтгэнэ.',
    },
  },
  my: {
    panelTitle: 'အမြန်ညွှန်ကြားချက်များ',
    summarize: { title: 'အကျဉ်းချုပ်ရန်', description: 'ဤစကားဝိုင်းကို ကူးယူရလွယ်သော ကုဒ်ဘလောက်တစ်ခုအဖြစ် အကျဉ်းချုပ်ပါ။' },
    'key-points': { title: 'အဓိကအချက်များ', description: 'ဤစကားဝိုင်းမှ အရေးကြီးဆုံး အတွေးအခေါ်များကို ထုတ်နုတ်ပါ။' },
    'action-items': { title: 'လုပ်ဆောင်ရန်များ', description: 'စကားဝိုင်းကို တိကျသော နောက်အဆင့်များအဖြစ် ပြောင်းပါ။' },
    explain: { title: 'ရိုးရှင်းစွာ ရှင်းပြရန်', description: 'ယခင်အဖြေကို ပိုမိုလွယ်ကူသော စကားဖြင့် ရှင်းပြပါ။' },
    translate: { title: 'ဘာသာပြန်ရန်', description: 'ယခင်အဖြေကို သင်ရွေးချယ်ထားသော အဖြေဘာသာစကားသို့ ပြန်ဆိုပါ။' },
    sources: {
      title: 'ရင်းမြစ်များ စုစည်းရန်',
      description: 'ဤစကားဝိုင်းတွင် ဖော်ပြခဲ့သော ရင်းမြစ်များနှင့် လင့်ခ်များကို စုစည်းပါ။',
    },
  },
  ne: {
    panelTitle: 'द्रुत आदेश',
    summarize: {
      title: 'सारांश',
      description: 'यो कुराकानीको सारांश सजिलै प्रतिलिपि गर्न मिल्ने कोड ब्लकमा बनाउनुहोस्।',
    },
    'key-points': { title: 'मुख्य बुँदा', description: 'यो कुराकानीका सबैभन्दा महत्त्वपूर्ण विचारहरू निकाल्नुहोस्।' },
    'action-items': { title: 'गर्नुपर्ने काम', description: 'कुराकानीलाई ठोस आगामी कदमहरूमा बदल्नुहोस्।' },
    explain: { title: 'सरल व्याख्या', description: 'अघिल्लो जवाफलाई अझ सरल भाषामा बुझाउनुहोस्।' },
    translate: { title: 'अनुवाद', description: 'अघिल्लो जवाफलाई तपाईंले छानेको जवाफको भाषामा अनुवाद गर्नुहोस्।' },
    sources: { title: 'स्रोत सङ्कलन', description: 'यो कुराकानीमा उल्लेख भएका स्रोत र लिङ्कहरू जम्मा गर्नुहोस्।' },
  },
  ru: {
    panelTitle: 'Команды',
    summarize: {
      title: 'Итоги беседы',
      description: 'Подвести итоги беседы в блоке кода, который легко скопировать.',
    },
    'key-points': { title: 'Главные мысли', description: 'Выделить самые важные мысли беседы.' },
    'action-items': { title: 'План действий', description: 'Превратить беседу в конкретные следующие шаги.' },
    explain: { title: 'Объяснить проще', description: 'Объяснить предыдущий ответ более простым языком.' },
    translate: {
      title: 'Перевести ответ',
      description: 'Перевести предыдущий ответ на выбранный язык ответов.',
    },
    sources: { title: 'Собрать источники', description: 'Собрать источники и ссылки, упомянутые в беседе.' },
  },
  si: {
    panelTitle: 'ඉක්මන් විධාන',
    summarize: { title: 'සාරාංශය', description: 'මෙම සංවාදය පහසුවෙන් පිටපත් කළ හැකි කේත කොටසක් ලෙස සාරාංශ කරන්න.' },
    'key-points': { title: 'ප්‍රධාන කරුණු', description: 'මෙම සංවාදයේ වැදගත්ම අදහස් වෙන් කර ගන්න.' },
    'action-items': { title: 'කළ යුතු දේ', description: 'සංවාදය පැහැදිලි ඊළඟ පියවර බවට පත් කරන්න.' },
    explain: { title: 'සරලව පැහැදිලි කරන්න', description: 'පෙර පිළිතුර වඩාත් සරල භාෂාවෙන් පැහැදිලි කරන්න.' },
    translate: { title: 'පිළිතුර පරිවර්තනය', description: 'පෙර පිළිතුර ඔබ තෝරාගත් පිළිතුරු භාෂාවට පරිවර්තනය කරන්න.' },
    sources: { title: 'මූලාශ්‍ර එකතු කරන්න', description: 'මෙම සංවාදයේ සඳහන් වූ මූලාශ්‍ර සහ සබැඳි එක් රැස් කරන්න.' },
  },
  th: {
    panelTitle: 'คำสั่งด่วน',
    summarize: { title: 'สรุปบทสนทนา', description: 'สรุปบทสนทนานี้เป็นบล็อกโค้ดที่คัดลอกได้ง่าย' },
    'key-points': { title: 'ประเด็นสำคัญ', description: 'ดึงแนวคิดที่สำคัญที่สุดจากบทสนทนานี้' },
    'action-items': { title: 'สิ่งที่ต้องทำ', description: 'เปลี่ยนบทสนทนาให้เป็นขั้นตอนถัดไปที่ชัดเจน' },
    explain: { title: 'อธิบายให้ง่ายขึ้น', description: 'อธิบายคำตอบก่อนหน้าด้วยภาษาที่เข้าใจง่ายขึ้น' },
    translate: { title: 'แปลคำตอบ', description: 'แปลคำตอบก่อนหน้าเป็นภาษาตอบกลับที่คุณเลือก' },
    sources: { title: 'รวบรวมแหล่งที่มา', description: 'รวบรวมแหล่งที่มาและลิงก์ที่กล่าวถึงในบทสนทนานี้' },
  },
  vi: {
    panelTitle: 'Lệnh nhanh',
    summarize: {
      title: 'Tóm tắt',
      description: 'Tóm tắt cuộc trò chuyện này trong một khối mã dễ sao chép.',
    },
    'key-points': { title: 'Ý chính', description: 'Rút ra những ý quan trọng nhất của cuộc trò chuyện.' },
    'action-items': {
      title: 'Việc cần làm',
      description: 'Chuyển cuộc trò chuyện thành các bước tiếp theo cụ thể.',
    },
    explain: {
      title: 'Giải thích đơn giản',
      description: 'Giải thích câu trả lời trước bằng ngôn ngữ dễ hiểu hơn.',
    },
    translate: {
      title: 'Dịch câu trả lời',
      description: 'Dịch câu trả lời trước sang ngôn ngữ trả lời bạn đã chọn.',
    },
    sources: {
      title: 'Tổng hợp nguồn',
      description: 'Tập hợp các nguồn và liên kết được nhắc đến trong cuộc trò chuyện.',
    },
  },
  'zh-Hans': {
    panelTitle: '快捷命令',
    summarize: { title: '总结对话', description: '把本次对话整理成清晰的 Markdown 总结。' },
    'key-points': { title: '提炼要点', description: '提取本次对话中最重要的观点。' },
    'action-items': { title: '整理行动项', description: '把对话转成清晰、可执行的下一步。' },
    explain: { title: '简单解释', description: '用更容易理解的语言解释上一条回复。' },
    translate: { title: '翻译回复', description: '把上一条回复翻译成你选择的回复语言。' },
    sources: { title: '整理来源', description: '汇总本次对话中提到的来源和链接。' },
  },
  'zh-Hant': {
    panelTitle: '快捷命令',
    summarize: { title: '總結對話', description: '把本次對話總結在方便複製的程式碼區塊中。' },
    'key-points': { title: '提煉要點', description: '提取本次對話中最重要的觀點。' },
    'action-items': { title: '整理行動項目', description: '把對話轉成清晰、可執行的下一步。' },
    explain: { title: '簡單解釋', description: '用更容易理解的語言解釋上一則回覆。' },
    translate: { title: '翻譯回覆', description: '把上一則回覆翻譯成你選擇的回覆語言。' },
    sources: { title: '整理來源', description: '彙整本次對話中提到的來源和連結。' },
  },
};

/** The languages of the commands under content pages. */
export const ENGAGEMENT_COMMAND_LOCALES = ['en', 'zh-Hans', 'zh-Hant'] as const;
