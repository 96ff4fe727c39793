// Packages of the framework arrive half compiled; outside the built app this finishes them.
import '@angular/compiler';
import './env.js';
import { getTestBed } from '@angular/core/testing';
import { BrowserTestingModule, platformBrowserTesting } from '@angular/platform-browser/testing';

getTestBed().initTestEnvironment(BrowserTestingModule, platformBrowserTesting());
