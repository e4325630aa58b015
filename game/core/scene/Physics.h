#pragma once

// The game's table of physics layers; a scene object's `Layer` is one of them.
namespace Physics
{

enum Layers : int
{
	Default = 0, // what a level is built of
	Water = 4,
	Player = 8,
	Friend = 9,    // also the bodies of team 1
	EnemyBig = 10, // also the bodies of team 2
	Shield = 12,
	PlayerTriggerCollider = 13,
	EnemyTriggerCollider = 15,
	HitCollider = 17, // where a living body can be hit
	HitColliderRagdoll = 18,
	Border = 20, // of a map: stops bodies, while shots and looks go through
	TriggersensorAll = 21,
	DynamicBig = 23,
	DynamicMedium = 24,
	DynamicSmall = 25,
	Ragdoll = 26,
	AIGround = 27,
	SectorSystem = 31
};

constexpr int Bit(int inLayer)
{
	return static_cast<int>(1u << inLayer);
}

enum LayerMask : int
{
	StaticObjects = Bit(Default) | Bit(AIGround),
	AllTriggerColliders = 0x1E000,
	// What holds off a blast.
	BlastObstacles = StaticObjects | Bit(DynamicBig) | Bit(DynamicMedium),
	ShotsByPlayerHitAll = BlastObstacles | Bit(Water) | Bit(Shield) | Bit(HitCollider) | Bit(HitColliderRagdoll) |
	                      Bit(DynamicSmall) | Bit(Ragdoll)
};
static_assert(ShotsByPlayerHitAll == 260444177);

} // namespace Physics
