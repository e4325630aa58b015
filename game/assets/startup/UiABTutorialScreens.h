#pragma once

#include "engine/core/Component.h"

#include <memory>
#include <vector>

namespace engine
{
class Image;
class Sprite;
} // namespace engine

// Teaches the controls during the download: a fixed sequence of panels. The next one comes after eight seconds or a
// tap.
class UiABTutorialScreens final : public engine::Component
{
public:
	void HandleCreated() override;

	void TutorialTap();
	// Replaces a sequence that is already running.
	void StartShowingHints();

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task StartShowingHintsInternal(int inTaskID);

	int m_TutoStep = -1;
	bool m_IsUsingIos = false; // iOS has one more panel
	int m_TaskID = 0;
};

// Cycles through background images during the download.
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
