/*
 * Declares the call that registers the navigation components.
 */
#pragma once

void RegisterNavigationClasses();
