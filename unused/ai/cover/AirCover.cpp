/*
 * Finds the cover ranges of a flying character's cover on demand, at most once for each elevation
 * band, with both body heights zero.
 */
#include "unused/ai/cover/AirCover.h"

#include "engine/core/ComponentType.h"
#include "game/ai/cover/CoverRanges.h"

namespace
{

const engine::Registration<AirCover> AIR_COVER("AirCover");

constexpr CoverRanges::BodyHeights FLYING{0.0f, 0.0f};

} // namespace

void AirCover::ComputeElevationBand(UpDownAngle inBand)
{
	if (!m_IsPrepared[inBand])
	{
		m_IsPrepared[inBand] = true;
		CoverRanges::Find(*this, FLYING, inBand, m_StandartCoverPose);
	}
}
