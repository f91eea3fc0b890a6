import { InjectionToken, type Type } from '@angular/core';
import type { LoyaltyProvider } from './loyalty-provider';
import type { MapProvider } from './map-provider';
import type { PushProvider } from './push-provider';
import type { SsoProvider } from './sso-provider';

export const QuorvaSSOProvider = new InjectionToken<SsoProvider>('QuorvaSSOProvider');
export const QuorvaLoyaltyProvider = new InjectionToken<LoyaltyProvider>('QuorvaLoyaltyProvider');
/** The classes, not their instances, and loaded like pages: only the phone app asks for them. */
export const QuorvaPushProviders = new InjectionToken<(() => Promise<Type<PushProvider>>)[]>('QuorvaPushProviders');
/** The class, loaded with the first map. */
export const QuorvaMapProvider = new InjectionToken<() => Promise<Type<MapProvider>>>('QuorvaMapProvider');
export const ApplePayServiceDIToken = new InjectionToken<unknown>('ApplePayServiceDIToken');
export const DigitalWalletServiceDIToken = new InjectionToken<unknown>('DigitalWalletServiceDIToken');
export const QuorvaDeeplinksProvider = new InjectionToken<unknown>('QuorvaDeeplinksProvider');
