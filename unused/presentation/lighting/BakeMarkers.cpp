#include "unused/presentation/lighting/BakeMarkers.h"

#include "engine/core/Fields.h"
#include "engine/render/Renderer.h"

#include <cmath>

namespace Lumora
{

namespace
{
const engine::Registration<LightMapBlocker_Wrapper> LIGHTMAP_BLOCKER_REGISTRATION("LightMapBlocker_Wrapper");
const engine::Registration<LightMapResolutionOverride_Wrapper>
    LIGHTMAP_RESOLUTION_REGISTRATION("LightMapResolutionOverride_Wrapper");
const engine::Registration<LightProbeRegion> LIGHT_PROBE_REGION_REGISTRATION("LightProbeRegion");
const engine::Registration<LightmapOptimizer> LIGHTMAP_OPTIMIZER_REGISTRATION("LightmapOptimizer");
} // namespace

void LightMapBlocker::HandleCreated()
{
	if (auto* shape = GetComponent<engine::MeshRenderer>())
	{
		shape->SetEnabled(false);
	}
}

bool LightMapResolutionOverride::HasRendererInside(const engine::MeshRenderer& inRenderer) const
{
	const engine::Bounds bounds = inRenderer.Bounds();
	const engine::Vector3 apart = bounds.Center - Holder().Position();
	const engine::Vector3 reach = Holder().WorldScale() * 0.5f + bounds.HalfExtents;
	return std::abs(apart.X) <= reach.X && std::abs(apart.Y) <= reach.Y && std::abs(apart.Z) <= reach.Z;
}

// --- Data files ---

void LightMapBlocker::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_DrawGizmo", &LightMapBlocker::m_DrawGizmo);
}

void LightMapBlocker_Wrapper::Describe(engine::TypeDescription& outType)
{
	LightMapBlocker::Describe(outType);
	outType.Field("m_Color", &LightMapBlocker_Wrapper::m_Color);
}

void LightMapResolutionOverride::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Resolution", &LightMapResolutionOverride::m_Resolution);
	outType.Field("m_OverrideBackfaceTolerance", &LightMapResolutionOverride::m_OverrideBackfaceTolerance);
	outType.Field("m_DrawGizmo", &LightMapResolutionOverride::m_DrawGizmo);
}

void LightMapResolutionOverride_Wrapper::Describe(engine::TypeDescription& outType)
{
	LightMapResolutionOverride::Describe(outType);
	outType.Field("m_Color", &LightMapResolutionOverride_Wrapper::m_Color);
}

void LightProbeRegion::Describe(engine::TypeDescription& outType)
{
	outType.Field("hDensity", &LightProbeRegion::hDensity);
	outType.Field("wDensity", &LightProbeRegion::wDensity);
	outType.Field("dDensity", &LightProbeRegion::dDensity);
	outType.Field("ShowDensityField", &LightProbeRegion::ShowDensityField);
	outType.Field("m_DrawGizmo", &LightProbeRegion::m_DrawGizmo);
	outType.Field("m_Color", &LightProbeRegion::m_Color);
}

} // namespace Lumora
