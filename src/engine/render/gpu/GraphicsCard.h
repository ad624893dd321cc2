#pragma once

/// Whether a graphics card draws, or the processor in its place. Asked while a display is open.
bool HasGraphicsCard();
