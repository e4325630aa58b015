#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/render/Light.h"

namespace
{

// Random flicker of a light, for sparks.
class FlickeringLight final : public engine::Component
{
public:
	void HandleCreated() override { m_Light = GetComponent<engine::Light>(); }
	void HandleEnabled() override { StartTask(Flicker()); }

	static void Describe(engine::TypeDescription& outType)
	{
		outType.Field("m_MinFlickerSpeed", &FlickeringLight::m_MinFlickerSpeed);
		outType.Field("m_MaxFlickerSpeed", &FlickeringLight::m_MaxFlickerSpeed);
		outType.Field("m_MinLightIntensity", &FlickeringLight::m_MinLightIntensity);
		outType.Field("m_MaxLightIntensity", &FlickeringLight::m_MaxLightIntensity);
	}

private:
	engine::Task Flicker()
	{
		while (true)
		{
			m_Light->SetIntensity(engine::Random::Range(m_MinLightIntensity, m_MaxLightIntensity));
			co_await engine::Seconds(engine::Random::Range(m_MinFlickerSpeed, m_MaxFlickerSpeed));
		}
	}

	engine::Ref<engine::Light> m_Light;
	// Minimum and maximum seconds between two changes of the brightness.
	float m_MinFlickerSpeed = 0.01f;
	float m_MaxFlickerSpeed = 0.1f;
	float m_MinLightIntensity = 0.1f;
	float m_MaxLightIntensity = 2.0f;
};

const engine::Registration<FlickeringLight> FLICKERING_LIGHT("FlickeringLight");

} // namespace
