#include "game/assets/startup/UiABTutorialScreens.h"

#include "engine/core/Device.h"
#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiManager.h"

using engine::UiManager;

namespace
{

const engine::Registration<UiABTutorialScreens> TUTORIAL_SCREENS("UiABTutorialScreens");
const engine::Registration<ABsBGs> BACKGROUNDS("ABsBGs");

constexpr double SECONDS_OF_PANEL = 8.0;
constexpr double SECONDS_MORE_OF_LAST = 2.0;
constexpr int LAST_STEP = 7;

struct TutorialStep
{
	std::vector<const char*> Hide;
	std::vector<const char*> Show;
	int Next;
};

// Returns what comes after a step. The first one is -1.
TutorialStep FindTutorialStep(int inStep, bool inIsIos)
{
	switch (inStep)
	{
	case -1:
		return {{}, {"Tutorial_Steps", "Tutorial_Step_1"}, 0};
	case 0:
		return {{"Tutorial_Step_1"}, {"Tutorial_Step_1_2"}, 1};
	case 1:
		return {{"Tutorial_Step_1_2"}, {"Tutorial_Step_1_3"}, 2};
	case 2:
		return {{"Tutorial_Step_1_3"}, {"Tutorial_Step_2", "Tutorial_Banner_Fire_Mode"}, 3};
	case 3:
		return {{"Tutorial_Step_2"}, {"Tutorial_Step_2_2"}, inIsIos ? 4 : 5};
	case 4:
		return {{"Tutorial_Step_2_2"}, {"Tutorial_Step_2_3"}, 5};
	case 5:
		return {{inIsIos ? "Tutorial_Step_2_3" : "Tutorial_Step_2_2", "Tutorial_Banner_Fire_Mode"},
		        {"Tutorial_Step_2_4"},
		        6};
	case 6:
		return {{"Tutorial_Step_2_4"}, {"Tutorial_Step_3"}, LAST_STEP};
	case LAST_STEP:
		return {{"Tutorial_Step_3"}, {"Tutorial_Step_1"}, -1};
	default:
		return {{}, {}, inStep + 1};
	}
}

} // namespace

void UiABTutorialScreens::Describe(engine::TypeDescription& outType)
{
	outType.Operation("TutorialTap", &UiABTutorialScreens::TutorialTap);
	outType.Operation("StartShowingHints", &UiABTutorialScreens::StartShowingHints);
}

void UiABTutorialScreens::HandleCreated()
{
	m_IsUsingIos = engine::Device::Facts().Platform == engine::Platform::Ios;
}

void UiABTutorialScreens::TutorialTap()
{
	const TutorialStep step = FindTutorialStep(m_TutoStep, m_IsUsingIos);
	for (const char* panel : step.Hide)
	{
		UiManager::Hide(panel);
	}
	for (const char* panel : step.Show)
	{
		UiManager::Show(panel);
	}
	m_TutoStep = step.Next;
}

void UiABTutorialScreens::StartShowingHints()
{
	++m_TaskID;
	StartTask(StartShowingHintsInternal(m_TaskID));
}

engine::Task UiABTutorialScreens::StartShowingHintsInternal(int inTaskID)
{
	while (inTaskID == m_TaskID)
	{
		TutorialTap();
		co_await engine::Seconds(SECONDS_OF_PANEL);
		if (m_TutoStep == LAST_STEP)
		{
			co_await engine::Seconds(SECONDS_MORE_OF_LAST);
		}
	}
}

void ABsBGs::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Image", &ABsBGs::m_Image);
	outType.Field("m_Sprites", &ABsBGs::m_Sprites);
}

void ABsBGs::HandleStarted()
{
	if (!m_Sprites.empty())
	{
		StartTask(HandleCommonHints());
	}
}

engine::Task ABsBGs::HandleCommonHints()
{
	constexpr double SECONDS_OF_PICTURE = 10.5;
	while (IsEnabled())
	{
		m_Image->SetSprite(m_Sprites[m_Index % m_Sprites.size()]);
		++m_Index;
		co_await engine::Seconds(SECONDS_OF_PICTURE);
	}
}
