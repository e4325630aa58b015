/*
 * Defines the default builds of `LoadoutBuilds` for both sides, with separate tables for the
 * tutorial. The rows hold the same names in the same order as those of `LoadoutBuildTables`, but
 * they are separate data, so an edit here doesn't reach the other class.
 */
#include "game/defs/characters/LoadoutBuilds.h"

namespace
{

using ItemNames = LoadoutBuilds::ItemNames;

// Both tutorial rows share throwable, armour and weapons. They differ only in character, mask and
// ability.
const ItemNames HEISTER_TUTORIAL = {"Marlow", "Marlow", "FragGrenade", "NoArmour", "M16", "Sentinel44", "HealSelf"};
const ItemNames ENFORCER_TUTORIAL = {"NoraVance", "SwatGraveBreaker", "FragGrenade", "NoArmour",
                                     "M16",       "Sentinel44",       "Bulldozer"};

} // namespace

// clang-format off
const LoadoutBuilds::Builds LoadoutBuilds::HEISTER_BUILDS = {{
	{"Marlow",  "Marlow",  "FragGrenade",   "CombinedTacticalVest",         "Selenko",    "Emblem38",   "HealSelf"},
	{"Penrose", "Penrose", "FlashGrenade",  "CombinedTacticalVest",         "Morrow55",   "Sentinel44", "HealSelf"},
	{"Kessel",  "Kessel",  "FragGrenade",   "FlakJacket",                   "Volkov10G",  "Vesper11",   "SentryGun"},
	{"Rigby",   "Rigby",   "ThrowingKnife", "ImprovedCombinedTacticalVest", "Drummond60", "Rage",       "TripMine"},
}};

// The second column uses the spellings of `MaskDefs::MaskID`, and the first those of
// `PlayerDefs::PlayerCharacter`.
const LoadoutBuilds::Builds LoadoutBuilds::ENFORCER_BUILDS = {{
	{"NoraVance",  "SwatGraveBreaker", "FragGrenade",  "ImprovedCombinedTacticalVest", "M16",        "Beretta",  "Bulldozer"},
	{"OwenTrask",  "SwatCrime",        "FlashGrenade", "LightweightBallisticVest",     "Kestrel77",  "Glock",    "Bulldozer"},
	{"LuciaMarr",  "SwatCalaveritas",  "FragGrenade",  "CombinedTacticalVest",         "Valverde10", "Vesper11", "SentryGun"},
	{"VictorHale", "SwatOrder",        "FragGrenade",  "CombinedTacticalVest",         "G36",        "Rage",     "TripMine"},
}};
// clang-format on

const LoadoutBuilds::Builds LoadoutBuilds::HEISTER_BUILDS_TUTORIAL = {
    {HEISTER_TUTORIAL, HEISTER_TUTORIAL, HEISTER_TUTORIAL, HEISTER_TUTORIAL}};
// Each entry is a copy of the row above, so one edit there changes all four builds.
const LoadoutBuilds::Builds LoadoutBuilds::ENFORCER_BUILDS_TUTORIAL = {
    {ENFORCER_TUTORIAL, ENFORCER_TUTORIAL, ENFORCER_TUTORIAL, ENFORCER_TUTORIAL}};
