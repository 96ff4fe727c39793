/** A reason not to start that whoever runs the server can mend: it is printed without a stack. */
export class StartRefused extends Error {}
