export { ErrorBlock, type FormError } from './ErrorBlock';
export { Field } from './Field';
export { FieldButton } from './FieldButton';
export { Form } from './Form';
export {
  CURRENT_PASSWORD_FIELD,
  EMAIL_FIELD,
  LATIN_CODE_FIELD,
  NEW_PASSWORD_FIELD,
  OPAQUE_CODE_FIELD,
} from './fieldPresets';
export { Labelled } from './Labelled';
export { MessageField } from './MessageField';
export { SearchField } from './SearchField';
export { SendButton } from './SendButton';
export { Submit } from './Submit';
export { TextArea } from './TextArea';
export { TextLink } from './TextLink';
export { Failure, Headline, Note, UncertaintyNotice } from './texts';
export { UndeliveredText } from './UndeliveredText';
export { UnsentTextCard } from './UnsentTextCard';
export { UnsentTexts } from './UnsentTexts';
export { useAction } from './useAction';
export { useInputStyle } from './useInputStyle';
export { useSingleAction } from './useSingleAction';
