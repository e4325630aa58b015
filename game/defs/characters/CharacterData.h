#pragma once

// What else a character has with it: nothing so far.
struct CharacterData
{
};
