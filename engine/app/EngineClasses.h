#pragma once

// Adds the engine's classes and asset loaders, folder by folder. The Engine calls it.
void RegisterEngineClasses();
