#include "game/menus/widgets/MenuLights.h"

#include "engine/core/Fields.h"
#include "engine/render/Light.h"
#include "engine/render/RenderQuality.h"
#include "game/settings/options/VideoSettings.h"

using Settings::VideoSettings;

namespace
{

const engine::Registration<ForcePixelLights> FORCE_PIXEL_LIGHTS("ForcePixelLights");
const engine::Registration<MenuLightSwitcher> MENU_LIGHT_SWITCHER("MenuLightSwitcher");

constexpr std::size_t ENABLED_LIGHTS = 3;

} // namespace

void ForcePixelLights::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_OverridePixelLightCount", &ForcePixelLights::m_OverridePixelLightCount);
}

void ForcePixelLights::HandleCreated()
{
	m_OldPixelLights = engine::RenderQuality::Current().PixelLights;
	engine::RenderQuality::Current().PixelLights = m_OverridePixelLightCount;
}

void ForcePixelLights::HandleDestroyed()
{
	engine::RenderQuality::Current().PixelLights = m_OldPixelLights;
}

void MenuLightSwitcher::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Lights", &MenuLightSwitcher::m_Lights);
}

void MenuLightSwitcher::HandleCreated()
{
	VideoSettings::m_Graphics.OnValueChanged.Add(this, &MenuLightSwitcher::HandleQualityChanged);
	StartTask(UpdateLights());
}

engine::Task MenuLightSwitcher::UpdateLights()
{
	co_await engine::NextFrame();
	engine::RenderQuality::Current().PixelLights = static_cast<int>(ENABLED_LIGHTS);
	for (std::size_t i = 0; i < m_Lights.size(); ++i)
	{
		m_Lights[i]->SetEnabled(i < ENABLED_LIGHTS);
	}
}
