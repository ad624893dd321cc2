#pragma once
#include <cstdint>

class Component;
class Text;

/// Shows whether the player has enough for a price or a ticket on dark ground: what is short is red, and the button on
/// whose face it stands is grey. A touch still tells what is missing.
void MarkPrice(Text& price, bool canPay);
/// For the player who is signed in.
void MarkPrice(Text& price, int32_t itemId, int64_t count);
/// The button alone, for a price that colours its own words.
void GreyButtonOf(const Component& price, bool canPay);
