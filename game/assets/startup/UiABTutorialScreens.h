#pragma once

#include "engine/core/Component.h"

#include <memory>
#include <vector>

namespace engine
{
class Image;
class Sprite;
} // namespace engine

// Teaches the controls while the player waits: a fixed row of panels, one every eight seconds or at his tap.
class UiABTutorialScreens final : public engine::Component
{
public:
	void HandleCreated() override;

	void TutorialTap();
	// Any row that runs already ends.
	void StartShowingHints();

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task StartShowingHintsInternal(int inTaskID);

	int m_TutoStep = -1;
	bool m_IsUsingIos = false; // has one panel more
	int m_TaskID = 0;
};

// Changes the background picture meanwhile.
class ABsBGs final : public engine::Component
{
public:
	void HandleStarted() override;
	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task HandleCommonHints();

	engine::Ref<engine::Image> m_Image;
	std::vector<std::shared_ptr<engine::Sprite>> m_Sprites;
	std::size_t m_Index = 0;
};
