#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/render/Light.h"

namespace
{

// Makes an explosion light up its surroundings for a moment. Only the first of several explosions in a row does so,
// because more than three flashes a second can cause seizures.
class ExplosionLight final : public engine::Component
{
public:
	void HandleEnabled() override
	{
		GetComponent<engine::Light>()->SetEnabled(false);
		const double sinceLast = engine::Time::Now() - m_LastFlash;
		if (sinceLast < 0.0 || sinceLast >= SECONDS_BETWEEN_FLASHES) // negative if a test has reset the time
		{
			StartTask(Flash());
		}
	}

private:
	engine::Task Flash()
	{
		constexpr double SECONDS = 0.12;
		const double start = engine::Time::Now();
		const engine::Ref<engine::Light> light = GetComponent<engine::Light>();
		light->SetEnabled(true);
		co_await engine::NextFrame();
		// A new grenade creates its explosion and deactivates it at once. That isn't a flash.
		m_LastFlash = start;
		co_await engine::Seconds(start + SECONDS - engine::Time::Now());
		light->SetEnabled(false);
	}

	static constexpr double SECONDS_BETWEEN_FLASHES = 0.4;
	static inline double m_LastFlash = -SECONDS_BETWEEN_FLASHES;
};

const engine::Registration<ExplosionLight> EXPLOSION_LIGHT("ExplosionLight");

} // namespace
