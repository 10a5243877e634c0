import type { ReaderBlock } from './block';
import { parseInlineKeepingLiterals, parseReaderPlainInline, type TextParser } from './markup/inline';
import { parseMarkup } from './markup/parseMarkup';
import { createRunReader } from './plainText';
import { runAtOnce, type Work } from './runInParts';

const AS_WRITTEN: TextParser = { parseInline: parseInlineKeepingLiterals, parseCode: (code) => code };

/** A long plain text can be parsed in parts of so many lines. */
const RUNS_PER_STEP = 200;

interface ParsingOptions {
  markdown?: boolean;
  parser?: TextParser;
}

/** Parses a plain text, or one in the reading markup, into blocks. Every line of the text is part of a block. */
export function* parseInSteps(
  text: string,
  { markdown = false, parser = AS_WRITTEN }: ParsingOptions = {},
): Work<ReaderBlock[]> {
  if (!/\S/.test(text)) return [];
  if (markdown) return yield* parseMarkup(text, parser);
  const blocks: ReaderBlock[] = [];
  const read = createRunReader(text);
  for (let run = read(); run; run = read()) {
    blocks.push({
      kind: 'paragraph',
      inline: parseReaderPlainInline(run.text),
      sourceScalarStart: run.start,
      presentationBreakBefore: run.breakBefore,
    });
    if (blocks.length % RUNS_PER_STEP === 0) yield;
  }
  return blocks;
}

export const parseReaderDocument = (text: string, options?: ParsingOptions): ReaderBlock[] =>
  runAtOnce(parseInSteps(text, options));
