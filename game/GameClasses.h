#pragma once

// Adds the game's classes and asset loaders, folder by folder.
void RegisterGameClasses();
