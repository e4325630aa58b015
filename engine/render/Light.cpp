#include "engine/render/Light.h"

#include "engine/core/Fields.h"
#include "engine/render/RunningList.h"

namespace engine
{

namespace
{
const Registration<Light> LIGHT_REGISTRATION("Light");
RunningList<Light> g_RunningLights;
} // namespace

void Light::HandleEnabled()
{
	g_RunningLights.Add(*this);
}

void Light::HandleDisabled()
{
	g_RunningLights.Remove(*this);
}

const std::vector<Light*>& Light::All()
{
	return g_RunningLights.All();
}

void Light::Describe(TypeDescription& outType)
{
	outType.Field("Kind", &Light::m_Kind);
	outType.Field("Color", &Light::m_Color);
	outType.Field("Intensity", &Light::m_Intensity);
	outType.Field("Range", &Light::m_Range);
	outType.Field("SpotAngle", &Light::m_SpotAngle);
	outType.Field("LayerMask", &Light::m_LayerMask);
	outType.Field("Mode", &Light::m_Mode);
	outType.Field("CastsShadow", &Light::m_CastsShadow);
}

} // namespace engine
