#include "game/menus/startup/LevelLoader.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "game/presentation/cameras/ScreenFader.h"

using LevelLoaderData::NameOf;

namespace
{

const engine::Registration<LevelLoader> LEVEL_LOADER("LevelLoader");

} // namespace

void LevelLoader::HandleCreated()
{
	m_THIS = this;
	Holder().SurviveSceneLoads();
}

void LevelLoader::CreateLevelLoader()
{
	if (!m_THIS)
	{
		engine::SceneObject::Create("!LevelLoader").AddComponent<LevelLoader>();
	}
}

bool LevelLoader::LoadLevel(Levels inLevel, bool inIsAdditive)
{
	engine::Scenes::Load(NameOf(inLevel), inIsAdditive ? engine::SceneLoad::Additive : engine::SceneLoad::Single);
	return true;
}

std::shared_ptr<const LevelLoader::AsyncOperation> LevelLoader::LoadLevelAsync(Levels inLevel, bool inIsAdditive)
{
	CreateLevelLoader();
	const auto operation = std::make_shared<AsyncOperation>();
	m_THIS->StartTask(LoadInSteps(inLevel, inIsAdditive, operation));
	return operation;
}

engine::Task LevelLoader::LoadInSteps(Levels inLevel, bool inIsAdditive, std::shared_ptr<AsyncOperation> outOperation)
{
	constexpr float SHARE_OF_READING = 0.5f;
	co_await engine::NextFrame();
	engine::Scenes::Read(NameOf(inLevel));
	outOperation->Progress = SHARE_OF_READING;
	co_await engine::NextFrame();
	LoadLevel(inLevel, inIsAdditive);
	co_await engine::NextFrame();
	*outOperation = {.Progress = 1.0f, .IsDone = true};
}

// --- Fade to black ---

void LevelLoader::Warp2(Levels inLevel)
{
	Start({.Level = inLevel, .IsInstant = false, .IsClearingResources = false});
}

void LevelLoader::WarpInstant2(Levels inLevel, bool inIsClearingResources)
{
	Start({.Level = inLevel, .IsInstant = true, .IsClearingResources = inIsClearingResources});
}

void LevelLoader::Start(Request inRequest)
{
	CreateLevelLoader();
	if (m_IsWarping)
	{
		m_NextLevelToLoad = inRequest;
		return;
	}
	m_NextLevelToLoad.reset();
	m_IsWarping = true;
	m_THIS->StartTask(m_THIS->Warp(inRequest));
}

engine::Task LevelLoader::Warp(Request inRequest)
{
	m_IsLoading = !inRequest.IsInstant;
	OnLevelLoadingStarted(inRequest.Level);
	ScreenFader::FadeToBlack(FADE_OUT_TIMER_PHASE1);
	co_await engine::RealSeconds(FADE_OUT_TIMER_PHASE1);
	OnBeforeStartEngineLevelLoad(inRequest.Level);
	co_await engine::NextFrame();
	engine::Task loading = inRequest.IsInstant ? LoadInstantly(inRequest.Level, inRequest.IsClearingResources)
	                                           : LoadFaded(inRequest.Level);
	co_await std::move(loading);
	m_IsLoading = false;
	engine::Resources::UnloadUnused();
	OnAfterFinishedEngineLevelLoad(inRequest.Level);
	co_await engine::NextFrame();
	OnLevelLoadingFinished(inRequest.Level);
	co_await engine::RealSeconds(FADE_IN_TIMER_PHASE1);
	m_IsWarping = false;
	if (m_NextLevelToLoad)
	{
		Start(*m_NextLevelToLoad);
	}
}

engine::Task LevelLoader::LoadFaded(Levels inLevel)
{
	engine::Resources::UnloadUnused();
	LoadLevel(Levels::LevelLoader);
	co_await engine::NextFrame();
	ScreenFader::FadeIn(0.0f);
	co_await engine::NextFrame();
	engine::Resources::UnloadUnused();
	const std::shared_ptr<const AsyncOperation> loading = LoadLevelAsync(inLevel);
	while (!loading->IsDone)
	{
		SetProgressBar(inLevel, loading->Progress);
		co_await engine::NextFrame();
	}
	SetProgressBar(inLevel, 1.0f);
}

engine::Task LevelLoader::LoadInstantly(Levels inLevel, bool inIsClearingResources)
{
	if (inIsClearingResources)
	{
		engine::Resources::UnloadUnused();
		co_await engine::NextFrame();
	}
	LoadLevel(inLevel);
	co_await engine::NextFrame();
}
