import { Injectable } from '@angular/core';

@Injectable({ providedIn: 'root' })
export class LoggerService {
  readonly debugLevel = 5;

  setLoggerInfo(level: number, className: string, operation: string, text: string): void {
    if (level <= this.debugLevel) console.log(`INFO:${level}:${className}:${operation}::${text}`);
  }

  setLoggerError(className: string, operation: string, error: unknown): void {
    console.log(`ERROR:${className}:${operation}::${error}`);
    // The line holds no more than its message; the browser shows the stack with it.
    if (error instanceof Object) console.log(error);
  }
}
