import { ErrorBlock } from '@/ui/form';
import { authError } from './authError';

interface AuthErrorBlockProps {
  error: unknown;
  title: string;
  /** Shown instead when the request may have succeeded. */
  unclear?: string;
}

export const AuthErrorBlock = ({ error, title, unclear }: AuthErrorBlockProps) => (
  <ErrorBlock error={error ? authError(error, title, unclear) : null} />
);
