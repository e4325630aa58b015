#pragma once

#include "game/ai/cover/Cover.h"

// Raycasts around a cover point: they find out in which directions it protects a body and allows shooting.
namespace CoverRanges
{

constexpr int SECTORS = 16; // directions around the cover

// Heights of a body's middle and of its weapon.
struct BodyHeights
{
	float Middle;
	float Weapon;
};

// Direction of the sector's middle. The elevation is in degrees.
engine::Vector3 SectorDirection(int inSector, float inElevation);

// Replaces the pose's ranges for an elevation band.
void Find(const Cover& inCover, const BodyHeights& inHeights, Cover::UpDownAngle inBand, Cover::CoverPose& outPose);

} // namespace CoverRanges
