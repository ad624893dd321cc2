#pragma once

/// Whether these signs follow each other in a Chinese or Japanese word of `Text/words.txt`, which `tools/words` makes.
bool AreInOneWord(char32_t before, char32_t after);
