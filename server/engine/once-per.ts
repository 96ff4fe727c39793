/** Makes once for each server, or for each record type, what belongs to it: two servers in one process share nothing. */
export function oncePer<Owner extends object, Own extends object>(make: (owner: Owner) => Own): (owner: Owner) => Own {
  const known = new WeakMap<Owner, Own>();
  return (owner) => {
    const own = known.get(owner) ?? make(owner);
    known.set(owner, own);
    return own;
  };
}
