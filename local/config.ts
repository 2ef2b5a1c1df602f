/*
 * Reads config.toml once, when the module is loaded, and offers its values as typed settings. read
 * turns the text into sections, setting picks single values from them, and config gathers what the
 * program uses. An unreadable line or a missing setting throws during the import, so the program
 * stops at the start and not at first use.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';

export const supabaseFolder = join(import.meta.dirname, '../supabase');

type Value = string | number | boolean | string[];

const characterSets = {
  '': [],
  lower_upper_letters_digits: [
    'abcdefghijklmnopqrstuvwxyz',
    'ABCDEFGHIJKLMNOPQRSTUVWXYZ',
    '0123456789',
  ],
};

/** The sections of config.toml by their full name, as far as that file goes: one value a line. */
function read(text: string) {
  const sections: Record<string, Record<string, Value>> = { '': {} };
  let section = '';
  // Values are parsed as JSON, so 'jwt_expiry = 3600' gives the number 3600, while a remark behind
  // the value makes the parse throw. Remarks need a line of their own.
  for (const line of text.split('\n')) {
    const head = /^\[(.+)\]$/.exec(line);
    const pair = /^(\w+)\s*=\s*(.+)$/.exec(line);
    if (head?.[1]) sections[(section = head[1])] = {};
    else if (pair?.[1] && pair[2]) sections[section]![pair[1]] = JSON.parse(pair[2]) as Value;
    else if (line.trim() && !line.startsWith('#')) throw new Error(`config.toml: ${line}`);
  }
  return sections;
}

const sections = read(readFileSync(join(supabaseFolder, 'config.toml'), 'utf8'));

/**
 * Only presence is checked; T is the caller's word for the type.
 */
function setting<T extends Value>(section: string, name: string): T {
  const value = sections[section]?.[name];
  if (value === undefined) throw new Error(`config.toml: [${section}] ${name} is missing`);
  return value as T;
}

export const config = {
  maxRows: setting<number>('api', 'max_rows'),
  siteUrl: setting<string>('auth', 'site_url'),
  redirectUrls: setting<string[]>('auth', 'additional_redirect_urls'),
  tokenSeconds: setting<number>('auth', 'jwt_expiry'),
  refreshReuseSeconds: setting<number>('auth', 'refresh_token_reuse_interval'),
  passwordLength: setting<number>('auth', 'minimum_password_length'),
  /** A password holds a character of each. */
  passwordCharacters:
    characterSets[setting<keyof typeof characterSets>('auth', 'password_requirements')],
  mailLinkSeconds: setting<number>('auth.email', 'otp_expiry'),
  recoverySubject: setting<string>('auth.email.template.recovery', 'subject'),
  /** Folder of the demo files of each bucket. */
  bucketFiles: Object.entries(sections).flatMap(([name, values]) =>
    name.startsWith('storage.buckets.')
      ? [{ bucket: name.slice(16), folder: join(supabaseFolder, String(values.objects_path)) }]
      : [],
  ),
  // Only an explicit false turns the check off; a function without a section or without the
  // setting keeps it.
  checksToken: (name: string) => sections[`functions.${name}`]?.verify_jwt !== false,
};
