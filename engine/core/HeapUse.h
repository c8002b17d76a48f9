#pragma once

double HeapMegabytesInUse();  // also under the address sanitizer
