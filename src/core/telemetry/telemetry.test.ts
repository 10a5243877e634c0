import type { ReleaseContext } from '@/core/config/types';
import { createTelemetry, type TelemetrySink } from './telemetry';

function setUp() {
  const sink: jest.Mocked<TelemetrySink> = { event: jest.fn(), log: jest.fn(), exception: jest.fn() };
  return { sink, telemetry: createTelemetry(() => ({ buildId: 'b1' }) as ReleaseContext, sink) };
}

test('personal data and secrets are removed', () => {
  const { sink, telemetry } = setUp();
  telemetry.track('api_request', {
    errorCode: 'NOT_FOUND',
    operationId: 'getMe',
    status: Number.NaN,
    email: 'ann@mail.example',
  });
  telemetry.track('api_request', { operationId: 'see https://host.example', errorCode: 'a  b', attempt: 1 });
  expect(sink.event.mock.calls.map(([record]) => record.properties)).toEqual([
    { operationId: 'getMe', errorCode: 'NOT_FOUND' },
    { attempt: 1 },
  ]);

  telemetry.captureException(
    `for ann.b@mail.example: Bearer abc.def at https://host.example/x?token=1 with eyJh.eyJz.sig ${'z'.repeat(400)}`,
  );
  const { message } = sink.exception.mock.calls[0]?.[0] ?? { message: '' };
  expect(message).toMatch(/^for \[redacted\]: \[redacted\] at \[redacted\] with \[redacted\] z+$/);
  expect(message).toHaveLength(300);

  const endless = 'ann.b'.repeat(1_000_000);
  telemetry.captureException(`${'长'.repeat(1190)}${endless}@mail.example`);
  expect(sink.exception.mock.lastCall?.[0].message).toBe('长'.repeat(300));
});

test('a response is logged in one line, as a warning when the server failed, and a failing sink has no effect', () => {
  const { sink, telemetry } = setUp();
  sink.log.mockImplementationOnce(() => {
    throw new Error('sink is down');
  });
  telemetry.networkLog({ method: 'GET', pathTemplate: '/api/v1/auth/me', operationId: 'getMe', status: 503 });
  telemetry.networkLog({ method: 'POST' });
  telemetry.log('debug', 'too quiet');
  expect(sink.log.mock.calls.map(([{ level, message }]) => [level, message])).toEqual([
    ['warn', 'GET /api/v1/auth/me getMe 503'],
    ['info', 'POST ? ? -'],
  ]);
});
