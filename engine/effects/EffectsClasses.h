#pragma once

void RegisterEffectsClasses();
