/*
 * Declares the single call that registers the physics component classes.
 */
#pragma once

void RegisterPhysicsClasses();
