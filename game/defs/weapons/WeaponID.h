#pragma once

namespace WeaponDefs
{

// The names are catalogue item IDs and parts of asset names, and the numbers are sent over the network and select
// animations: neither may change.
enum class WeaponID : int
{
	Error = 0,
	Hands = 1,
	Paralyzer = 2,
	Glock = 3,
	Drummond60 = 4,
	M16 = 5,
	FragGrenade = 6,
	G36 = 7,
	SPAS12 = 8,
	Rage = 9,
	AK5 = 10,
	AK74 = 11,
	Beretta = 12,
	Vesper11 = 13,
	Valverde10 = 14,
	Kestrel77 = 15,
	PaleComet = 16,
	Sentinel44 = 17,
	Volkov10G = 18,
	Selenko = 19,
	Morrow55 = 20,
	Emblem38 = 21,
	FlashGrenade = 22,
	ThrowingKnife = 23,
	Mask = 100,
	Bulldozer = 101,
	Tripmine = 102,
	MediShot = 103,
	SentryGun = 104,
	Gravebreaker = 105,
	CopsWin = 120,
	CopsLose = 121,
	HeistersWin = 122,
	HeistersLose = 123,
	BulldozerWin = 124,
	BulldozerLose = 125
};

} // namespace WeaponDefs
