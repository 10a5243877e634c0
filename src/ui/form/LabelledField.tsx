import type { ComponentProps } from 'react';
import { Field } from './Field';
import { Labelled } from './Labelled';

interface LabelledFieldProps extends Omit<ComponentProps<typeof Field>, 'placeholder'> {
  /** Why the text was not accepted. */
  problem?: string | null;
}

/** A field with its name above it, which stays visible when the field is filled. */
export const LabelledField = ({ problem, ...field }: LabelledFieldProps) => (
  <Labelled label={field.label} problem={problem}>
    <Field {...field} placeholder="" />
  </Labelled>
);
