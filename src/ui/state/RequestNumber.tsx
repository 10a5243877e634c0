import { Text } from '@/ui/primitives';

/** Identifies a failed request. Users can give it to the support team. */
export const RequestNumber = ({ id }: { id?: string | null }) =>
  id ? (
    <Text role="micro" tone="tertiary" align="center" tabular>
      {`请求号 ${id}`}
    </Text>
  ) : null;
