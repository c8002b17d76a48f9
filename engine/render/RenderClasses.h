#pragma once

void AddRenderClasses();
