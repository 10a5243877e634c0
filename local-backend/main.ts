/*
 * Starts the local backend from the command line. The arguments become the options of
 * startBackend, and once the server listens, its control adds the requested sample content. The
 * URL is printed last, so the content is in place when it appears.
 */
import { parseArgs } from 'node:util';
import { createControl } from './control';
import { type BackendOptions, startBackend } from './server';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '8090' },
    app: { type: 'string' },
    'dev-server': { type: 'string' },
    quiet: { type: 'boolean', default: false },
    years: { type: 'boolean', default: false },
    odd: { type: 'boolean', default: false },
    other: { type: 'boolean', default: false },
  },
});

const options: BackendOptions = { port: Number(values.port), isOther: values.other };
// A dev server takes precedence over a directory if both are given.
if (values['dev-server']) options.app = { devServer: values['dev-server'] };
else if (values.app) options.app = { directory: values.app };
if (!values.quiet) {
  options.onRequest = ({ target, method, path, status, durationMs }) => {
    const name = target?.startsWith('https://') ? target : `${target ?? 'unknown'} ${path}`;
    // A status of 0 is logged as "drop".
    console.log(`${status || 'drop'} ${method.padEnd(6)} ${name} ${durationMs} ms`);
  };
}

startBackend(options).then(
  async ({ url, port }) => {
    if (values.odd) await createControl(url).addOddContent();
    if (values.years) await createControl(url).addYearsOfContent();
    // With port 0 there is no requested port to compare, so nothing is reported.
    if (options.port && port !== options.port) console.log(`Port ${options.port} is in use.`);
    console.log(`Quillspire runs at ${url}`);
  },
  (error) => {
    console.error(error);
    process.exitCode = 1;
  },
);
