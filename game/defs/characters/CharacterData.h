#pragma once

// Placeholder for further data of a character: empty so far.
struct CharacterData
{
};
