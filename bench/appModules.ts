import { existsSync } from 'node:fs';
import { registerHooks } from 'node:module';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { join } from 'node:path';

// Lets Node import the app's own data functions as the bundler does: "@/" is the folder src, the
// endings may be missing, and the phone is `phone.ts`.

const source = pathToFileURL(join(import.meta.dirname, '../src/')).href;
const phone = pathToFileURL(join(import.meta.dirname, 'phone.ts')).href;

registerHooks({
  resolve(specifier, context, next) {
    const isOwn = specifier.startsWith('@/');
    if (!isOwn && !(specifier.startsWith('.') && context.parentURL?.startsWith(source))) {
      return next(specifier, context);
    }
    const { href } = isOwn
      ? new URL(specifier.slice(2), source)
      : new URL(specifier, context.parentURL);
    const url = ['', '.ts', '/index.ts']
      .map((ending) => href + ending)
      .find((file) => /\.ts$/.test(file) && existsSync(fileURLToPath(file)));
    if (!url) throw new Error(`${specifier} is no module of the app`);
    return {
      url: url.startsWith(`${source}device/`) ? phone : url,
      format: 'module-typescript',
      shortCircuit: true,
    };
  },
});
