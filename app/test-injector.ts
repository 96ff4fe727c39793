// Angular's packages are partially compiled; outside the build they need the JIT compiler.
import '@angular/compiler';
import './env.js';
import { getTestBed } from '@angular/core/testing';
import { BrowserTestingModule, platformBrowserTesting } from '@angular/platform-browser/testing';

getTestBed().initTestEnvironment(BrowserTestingModule, platformBrowserTesting());
