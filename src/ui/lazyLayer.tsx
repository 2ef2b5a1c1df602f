import { type ComponentProps, type ComponentType, lazy, Suspense, useState } from 'react';

type Load<Module> = () => Promise<Module>;
type Default<Module> = 'default' & keyof Module;
type PropsOf<Part> = Part extends ComponentType<any> ? ComponentProps<Part> : never;

/** Without a name it is what the module exports by default. */
const lazily = <Module, Name extends keyof Module>(load: Load<Module>, name: Name) =>
  lazy(async () => ({ default: (await load())[name] as ComponentType<any> }));

/** A part whose code is loaded when it is first drawn. */
export function lazyPart<Module, Name extends keyof Module = Default<Module>>(
  load: Load<Module>,
  name = 'default' as Name,
) {
  const Part = lazily(load, name);
  return function LazyPart(props: PropsOf<Module[Name]>) {
    return (
      <Suspense fallback={null}>
        <Part {...props} />
      </Suspense>
    );
  };
}

/** A layer whose code is loaded when it is first wanted; from then on it keeps its state. */
export function lazyLayer<Module, Name extends keyof Module = Default<Module>>(
  load: Load<Module>,
  name = 'default' as Name,
) {
  const Layer = lazily(load, name);
  return function LazyLayer(props: PropsOf<Module[Name]> & { visible: boolean }) {
    const [wanted, setWanted] = useState(props.visible);
    if (props.visible && !wanted) setWanted(true);
    return (
      wanted && (
        <Suspense fallback={null}>
          <Layer {...props} />
        </Suspense>
      )
    );
  };
}
