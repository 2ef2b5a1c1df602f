/*
 * Calls a database function over REST and answers with its result as if it were a table. The
 * arguments, from the body or the address, choose the overload; the remaining parameters shape the
 * result through `readQuery` and `readRows`. The call becomes a `called` expression in front of
 * the select, and both share one `Statement`, so that their values are numbered together.
 */
import { isComparison, readQuery } from './query.ts';
import { readRows } from './read.ts';
import { Refusal } from './refusal.ts';
import { invalidJson, isObject, parseJson, type Answer, type Ask } from './request.ts';
import { quoted, type Procedure } from './schema.ts';
import { Statement } from './statement.ts';

export async function callProcedure(ask: Ask, name: string): Promise<Answer> {
  // Outside POST the address mixes arguments with query parts: `limit=5` is a query part by its
  // key, and a value that `isComparison` accepts is a filter on the result. With POST, every
  // parameter belongs to the query.
  const isArgument = ([key, value]: [string, string]) =>
    ask.method !== 'POST' &&
    !/^(select|order|limit|offset|(not\.)?(and|or))$|\.(order|limit|offset|and|or)$/.test(key) &&
    !isComparison(value);
  const given: Record<string, unknown> =
    ask.method === 'POST'
      ? readArguments(ask.body)
      : Object.fromEntries(ask.parameters.filter(isArgument));
  const procedure = findProcedure(ask.schema.procedures, name, Object.keys(given));
  const query = readQuery(ask.parameters.filter((parameter) => !isArgument(parameter)));
  const statement = new Statement(ask.maxRows);

  // Arguments left out are not mentioned in the call, so the database fills in their defaults.
  const passed = procedure.arguments.filter((argument) => Object.hasOwn(given, argument.name));
  const types = passed.map((argument) => `${quoted(argument.name)} ${argument.type}`).join(', ');
  const values = passed.map(
    (argument) => `${quoted(argument.name)} => given.${quoted(argument.name)}`,
  );
  // The body goes on as it came: parsed and written again, long numbers would lose digits.
  const json = ask.method === 'POST' ? ask.body : argumentsAsJson(passed, given);
  const from = passed.length
    ? `json_to_record(${statement.value(json, 'json')}) as given(${types}), `
    : '';
  const call = `${from}${procedure.sql}(${values.join(', ')})`;
  // Must come before the call itself: a function that writes then fails unless it was called by
  // POST.
  if (ask.method !== 'POST') await ask.tx.query('set transaction read only');

  // A result without columns of its own is wrapped as a single column `value`, so `readRows` can
  // treat it like a row.
  const column = procedure.rows ? undefined : 'value';
  const relation = procedure.rows ?? {
    name,
    sql: procedure.sql,
    columns: new Map([
      ['value', { position: 1, name: 'value', type: procedure.type, default: null }],
    ]),
    primaryKey: [],
    links: [],
  };
  const answer = await readRows(ask, query, relation, {
    statement,
    before: `with called as (select result.* from ${call} as result${column ? '(value)' : ''}) `,
    from: 'called',
    column,
    one: !procedure.many,
  });
  const silent = procedure.nothing || ask.prefer.return === 'minimal';
  return silent ? { ...answer, status: 204, body: null } : answer;
}

function readArguments(body: string): Record<string, unknown> {
  // An empty body is a call without arguments; nothing is passed then, so the raw body is not used
  // either.
  const given = parseJson(body || '{}');
  if (isObject(given)) return given;
  throw invalidJson();
}

/**
 * A json argument arrives as text: `{"a":1}` has to be parsed first, or it would reach the
 * function as a string.
 */
const argumentsAsJson = (passed: Procedure['arguments'], given: Record<string, unknown>) =>
  JSON.stringify(
    Object.fromEntries(
      passed.map(({ name, type }) => [
        name,
        type.startsWith('json') ? parseJson(String(given[name])) : given[name],
      ]),
    ),
  );

/**
 * A candidate fits if it knows every given name and lacks no required one. Given only `a`, f(a)
 * fits and f(a, b) does not; if `b` has a default both fit, and the call is refused with 300 as
 * ambiguous.
 */
function findProcedure(procedures: Procedure[], name: string, given: string[]): Procedure {
  const named = procedures.filter((procedure) => procedure.name === name);
  const fitting = named.filter(
    (procedure) =>
      given.every((key) => procedure.arguments.some((argument) => argument.name === key)) &&
      procedure.arguments.every((argument) => !argument.required || given.includes(argument.name)),
  );
  const [found] = fitting;
  if (found && fitting.length === 1) return found;
  const signature = ({ arguments: all }: Procedure) =>
    `public.${name}(${all.map((argument) => argument.name).join(', ')})`;
  if (found) {
    throw new Refusal(
      300,
      'PGRST203',
      `Could not choose the best candidate function between: ${fitting.map(signature).join(', ')}`,
      null,
      'Try renaming the parameters or the function itself in the database so function overloading can be resolved',
    );
  }
  const sorted = given.toSorted().join(', ');
  // Any function of the same name serves as the hint; without one the hint is null.
  const [other] = named;
  throw new Refusal(
    404,
    'PGRST202',
    `Could not find the function public.${name}${sorted ? `(${sorted})` : ' without parameters'} in the schema cache`,
    `Searched for the function public.${name} ${sorted ? `with parameters ${sorted}` : 'without parameters'}, but no matches were found in the schema cache.`,
    other ? `Perhaps you meant to call the function ${signature(other)}` : null,
  );
}
