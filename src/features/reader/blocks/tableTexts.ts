export const READER_TABLE_SELECTION_LABEL = '选取表格文字';
export const READER_TABLE_SELECTION_TITLE = '表格文字';
export const READER_TABLE_SELECTION_HINT = '长按选中表格文字，可复制或摘录';
