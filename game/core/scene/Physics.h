#pragma once

// Physics layers; a scene object's `Layer` is one of them.
namespace Physics
{

enum Layers : int
{
	Default = 0, // static geometry of the level
	IgnoreRaycast = 2,
	Water = 4,
	UI = 5, // menus and HUD, 3D models included
	Player = 8,
	Friend = 9,    // also the characters of team 1
	EnemyBig = 10, // also the characters of team 2
	EnemyMedium = 11,
	Shield = 12, // panes of glass: shots hit them, but sight and aim pass
	PlayerTriggerCollider = 13,
	FriendTriggerCollider = 14,
	EnemyTriggerCollider = 15,
	OtherTriggerCollider = 16,
	HitCollider = 17, // hitboxes of living characters
	HitColliderRagdoll = 18,
	Border = 20, // map border and railings: blocks characters, not shots or sight
	TriggersensorAll = 21,
	FreeSpace = 22, // keeps characters off drills; thrown objects pass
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
	Characters = Bit(Player) | Bit(Friend) | Bit(EnemyBig) | Bit(EnemyMedium),
	StaticObjects = Bit(Default) | Bit(AIGround),
	AllTriggerColliders =
	    Bit(PlayerTriggerCollider) | Bit(FriendTriggerCollider) | Bit(EnemyTriggerCollider) | Bit(OtherTriggerCollider),
	// The level and larger objects. They block characters, bots' sight and explosions.
	Obstacles = StaticObjects | Bit(DynamicBig) | Bit(DynamicMedium),
	ShotsByPlayerHitAll = Obstacles | Bit(Water) | Bit(Shield) | Bit(HitCollider) | Bit(HitColliderRagdoll) |
	                      Bit(DynamicSmall) | Bit(Ragdoll)
};
static_assert(ShotsByPlayerHitAll == 260444177);

// Sets which layers collide. Call it once, before the first scene.
void SetUpCollisionMatrix();

} // namespace Physics
