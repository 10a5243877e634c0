import { act, render } from '@testing-library/react-native';
import { SafeAreaFrameContext } from 'react-native-safe-area-context';
import { FullscreenRotationSensor, GRAVITY_POLL_MS } from './FullscreenRotationSensor';

let mockReading = { x: 0, y: 0, z: 0, interfaceOrientation: 0 };
const mockSensor = {
  get: () => mockReading,
  set(reading: typeof mockReading) {
    mockReading = reading;
  },
};
jest.mock('react-native-reanimated', () => ({
  SensorType: {},
  useAnimatedSensor: () => ({ sensor: mockSensor }),
}));

const HIGH = { x: 0, y: 0, width: 800, height: 1280 };
const WIDE = { x: 0, y: 0, width: 1280, height: 800 };

// The sensor reports gravity along the axes of the display. The display rotates a moment after the tablet, and the
// window a moment after the display.
const IN_PORTRAIT = { x: 0, y: -9.8, z: 0, interfaceOrientation: 0 };
const IN_LANDSCAPE = { ...IN_PORTRAIT, interfaceOrientation: 90 };
const TURNED_TO_LANDSCAPE = { x: -9.8, y: 0, z: 0, interfaceOrientation: 0 };
const TURNED_UPRIGHT = { x: 9.8, y: 0, z: 0, interfaceOrientation: 90 };

type Step = [window: typeof HIGH, reading?: typeof mockReading];
const UPRIGHT: Step[] = [[WIDE, IN_LANDSCAPE], [WIDE, TURNED_UPRIGHT], [HIGH], [HIGH, IN_PORTRAIT]];
const TO_LANDSCAPE: Step[] = [
  [HIGH, IN_PORTRAIT],
  [HIGH, TURNED_TO_LANDSCAPE],
  [HIGH, IN_LANDSCAPE],
  [WIDE, IN_LANDSCAPE],
];

test.each([
  ['upright does not open fullscreen', UPRIGHT, false, []],
  ['upright closes fullscreen, and does not rotate its video before', UPRIGHT, true, ['exit']],
  ['to landscape does not close fullscreen', TO_LANDSCAPE, true, []],
])('turning a tablet %s', async (_, steps, fullscreen, expected) => {
  jest.useFakeTimers();
  const decisions: string[] = [];
  const sensorIn = (window: typeof HIGH) => (
    <SafeAreaFrameContext value={window}>
      <FullscreenRotationSensor
        fullscreen={fullscreen}
        rotation="clockwise"
        onEnter={() => decisions.push('enter')}
        onRotate={() => decisions.push('rotate')}
        onExit={() => decisions.push('exit')}
      />
    </SafeAreaFrameContext>
  );
  const { rerender } = await render(sensorIn(steps[0]?.[0] ?? HIGH));
  for (const [window, reading] of steps) {
    await rerender(sensorIn(window));
    if (reading) mockReading = reading;
    await act(() => jest.advanceTimersByTime(GRAVITY_POLL_MS));
  }
  expect(decisions).toEqual(expected);
});
