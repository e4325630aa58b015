#pragma once

#include "engine/core/Component.h"

// The start of a program that was told of a server: straight into the match there, without account and menu.
class DirectStart final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleStarted() override;

private:
	engine::Task Play();
};

// Where players go who leave a lobby or a match: back to the menu. A program that was told of a server has none, and
// ends.
class ReturnToMenu final : public engine::Component
{
public:
	void HandleStarted() override;
	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> m_Loading;
};
