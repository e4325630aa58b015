#include "game/assets/startup/LoadingScreen.h"

#include "engine/core/Fields.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/core/scene/TimedObject.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/MapNames.h"

#include <algorithm>

namespace
{

const engine::Registration<LoadingScreen> LOADING_SCREEN("LoadingScreen");

constexpr const char* LOBBY = "Lobby3"; // has a screen of its own
constexpr float FADE_SECONDS = 0.5f;

} // namespace

void LoadingScreen::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RootSceneobject", &LoadingScreen::m_RootSceneobject);
	outType.Field("m_Camera", &LoadingScreen::m_Camera);
	outType.Field("m_CanvasGroup", &LoadingScreen::m_CanvasGroup);
	outType.Field("m_ParticleSystem", &LoadingScreen::m_ParticleSystem);
	outType.Field("m_MapName", &LoadingScreen::m_MapName);
	outType.Field("m_MatchProgress", &LoadingScreen::m_MatchProgress);
	outType.Field("m_MenuProgress", &LoadingScreen::m_MenuProgress);
}

void LoadingScreen::HandleCreated()
{
	s_Instance = this;
	m_CameraInternal = m_Camera;
	m_Camera->SetActive(false);
	m_RootSceneobject->SetActive(false);
	Show(false);
	LoadMapSprites();
}

void LoadingScreen::HandleDestroyed()
{
	m_CameraInternal = nullptr;
	m_RequestHolders.clear();
}

// Preloads the images for the first match.
void LoadingScreen::LoadMapSprites()
{
	for (const std::string_view map : GameDefs::MAP_NAMES)
	{
		StartTask(SpriteLoader::LoadMapBGSprite(m_RequestHolders.emplace_back(), std::string(map)));
	}
}

void LoadingScreen::SceneLoadLocalBegin(const std::string& inMap)
{
	if (inMap != LOBBY)
	{
		SetCanvasImage(inMap);
		SetNext(false);
		Show(true);
	}
}

void LoadingScreen::SceneLoadLocalDone(const std::string&)
{
	Show(false);
}

void LoadingScreen::SetCanvasImage(const std::string& inMapName)
{
	const auto& maps = GameDefs::MAP_NAMES;
	const auto map = static_cast<std::size_t>(std::find(maps.begin(), maps.end(), inMapName) - maps.begin());
	const auto picture = map < m_RequestHolders.size() ? m_RequestHolders[map].Sprite() : nullptr;
	// If the image is still loading, the previous one stays.
	if (picture != nullptr)
	{
		m_CanvasGroup->Holder().GetComponentInChildren<engine::Image>(true)->SetSprite(picture);
	}
	SetMapName(map < maps.size() ? TextLocalization::TextBase::GetRaw(inMapName).value_or("") : "");
}

void LoadingScreen::SetMapName(const std::string& inName)
{
	if (m_MapName)
	{
		m_MapName->SetText(inName);
	}
}

void LoadingScreen::SetNext(bool inIsMenu)
{
	if (m_MatchProgress && m_MenuProgress)
	{
		m_MatchProgress->SetActive(!inIsMenu);
		m_MenuProgress->SetActive(inIsMenu);
	}
}

void LoadingScreen::Show(bool inShow)
{
	++m_TaskID;
	if (inShow)
	{
		m_CanvasGroup->SetAlpha(1.0f);
		m_RootSceneobject->SetActive(true);
		m_Camera->SetActive(true);
		return;
	}
	StartTask(Fadeout(FADE_SECONDS, m_TaskID));
	if (m_ParticleSystem)
	{
		m_ParticleSystem->Stop();
		m_ParticleSystem->Clear();
	}
}

void LoadingScreen::ActivateCamera()
{
	if (m_CameraInternal)
	{
		++m_TaskID;
		m_CameraInternal->SetActive(true);
	}
}

bool LoadingScreen::IsShown()
{
	return s_Instance && s_Instance->m_RootSceneobject->IsActive();
}

engine::Task LoadingScreen::Fadeout(float inDuration, int inTaskID)
{
	TimeManipulation::TimedObjectNotCompensate timer(inDuration);
	const float start = m_CanvasGroup->Alpha(); // below 1 if the next scene has interrupted an earlier fade
	while (timer.Normalized() < 1.0f && inTaskID == m_TaskID)
	{
		m_CanvasGroup->SetAlpha(start * (1.0f - timer.Normalized01()));
		co_await engine::NextFrame();
	}
	if (inTaskID == m_TaskID)
	{
		m_Camera->SetActive(false);
		m_RootSceneobject->SetActive(false);
		// The screen is shown on the way to the next lobby, before its map is known.
		SetMapName("");
	}
}
