#pragma once

#include "game/ai/cover/Cover.h"

#include <array>

// Cover point for flying characters. Raycasts find out in which directions it protects and allows shooting.
class AirCover final : public Cover
{
public:
	CoverDefs::CoverType GetCoverType() const override { return CoverDefs::CoverType::Air; }

	static void Describe(engine::TypeDescription& outType) { Cover::Describe(outType); }

protected:
	void ComputeElevationBand(UpDownAngle inBand) override;

private:
	std::array<bool, MaxValue> m_IsPrepared{};
};
