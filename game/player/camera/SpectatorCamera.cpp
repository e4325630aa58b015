#include "engine/core/Component.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"

namespace
{

// Spectator camera (free camera) for scenes, moved with the keyboard. Shift makes it faster.
class SpectatorCamera final : public engine::Component
{
public:
	void HandleUpdate() override;

private:
	int m_Speed = 20; // metres a second
};

const engine::Registration<SpectatorCamera> SPECTATOR_CAMERA_REGISTRATION("SpectatorCamera");

} // namespace

void SpectatorCamera::HandleUpdate()
{
	using engine::Input;
	using engine::KeyCode;
	engine::SceneObject& camera = Holder();
	const std::pair<KeyCode, engine::Vector3> ways[] = {
	    {KeyCode::A, -camera.Right()},  {KeyCode::S, -camera.Forward()}, {KeyCode::D, camera.Right()},
	    {KeyCode::W, camera.Forward()}, {KeyCode::E, camera.Up()},       {KeyCode::Q, -camera.Up()},
	};
	m_Speed = Input::IsHeld(KeyCode::LeftShift) || Input::IsHeld(KeyCode::RightShift) ? 40 : 20;
	for (const auto& [key, way] : ways)
	{
		if (Input::IsHeld(key))
		{
			camera.SetPosition(camera.Position() + way * (static_cast<float>(m_Speed) * engine::Time::Delta()));
		}
	}
}
