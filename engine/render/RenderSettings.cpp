#include "engine/render/RenderSettings.h"

#include "engine/core/Fields.h"
#include "engine/render/BakedLight.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/RunningList.h"

namespace engine
{

namespace
{
const Registration<RenderSettings> RENDER_SETTINGS_REGISTRATION("RenderSettings");
RunningList<RenderSettings> g_RunningSettings;
} // namespace

void RenderSettings::HandleEnabled()
{
	if (GetComponent<Camera>() == nullptr)
	{
		g_RunningSettings.Add(*this);
	}
}

void RenderSettings::HandleDisabled()
{
	g_RunningSettings.Remove(*this);
}

const RenderSettings& RenderSettings::Current()
{
	static const RenderSettings plainDay;
	return g_RunningSettings.All().empty() ? plainDay : *g_RunningSettings.All().back();
}

const RenderSettings& RenderSettings::Of(const Camera& inCamera)
{
	const auto* own = inCamera.GetComponent<RenderSettings>();
	return own != nullptr && own->IsRunning() ? *own : Current();
}

BakedLight* RenderSettings::ChangeBaked()
{
	RenderSettings* current = g_RunningSettings.All().empty() ? nullptr : g_RunningSettings.All().back();
	if (current == nullptr || current->Baked == nullptr)
	{
		return nullptr;
	}
	if (!std::exchange(current->m_HasOwnBaked, true))
	{
		current->Baked->Lightmaps(); // reads the file, so that the copy is complete
		current->Baked = std::make_shared<BakedLight>(*current->Baked);
	}
	return current->Baked.get();
}

void RenderSettings::Describe(TypeDescription& outType)
{
	outType.Field("Sun", &RenderSettings::Sun);
	outType.Field("SkyTop", &RenderSettings::SkyTop);
	outType.Field("SkyHorizon", &RenderSettings::SkyHorizon);
	outType.Field("SkyBottom", &RenderSettings::SkyBottom);
	outType.Field("AmbientTop", &RenderSettings::AmbientTop);
	outType.Field("AmbientBottom", &RenderSettings::AmbientBottom);
	outType.Field("Baked", &RenderSettings::Baked);
	outType.Field("RimColor", &RenderSettings::RimColor);
	outType.Field("HasFog", &RenderSettings::HasFog);
	outType.Field("FogColor", &RenderSettings::FogColor);
	outType.Field("FogStart", &RenderSettings::FogStart);
	outType.Field("FogEnd", &RenderSettings::FogEnd);
}

} // namespace engine
