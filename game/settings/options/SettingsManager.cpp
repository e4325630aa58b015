/*
 * Brings all option groups to their starting values and writes them back into one settings tree.
 * `Init` sets the default controls, then loads the player's file over them; a missing, unreadable
 * or mismatched file leads to the preset for this device. Each group reads and writes its own
 * child node, and the language is stored beside them.
 */
#include "game/settings/options/SettingsManager.h"

#include "game/core/data/DataNode.h"
#include "game/core/text/LocalizationMessage.h"
#include "game/core/text/TextBase.h"
#include "game/fx/audio/AudioMixerController.h"
#include "game/settings/options/SettingDefaultLoader.h"
#include "game/settings/options/SettingsDataAccess.h"

#include "engine/core/Log.h"
#include "engine/core/Scene.h"

namespace Settings
{

namespace
{

constexpr const char* RootNode = "settings";
constexpr const char* SettingsVersionNode = "SettingsVersion";
constexpr const char* ControlsNode = "Controls";
constexpr const char* AudioNode = "Audio";
constexpr const char* GameNode = "Game";
constexpr const char* VideoNode = "Video";
constexpr const char* LanguageNode = "Language";

} // namespace

void SettingsManager::Init()
{
	if (m_InitLock)
	{
		return;
	}
	// Set before the work starts, so a nested call to `Init` also returns at once.
	m_InitLock = true;
	// Must come before `Load`, which would otherwise have its controls replaced by the defaults.
	Controlls::Init();
	Load();
	// Comes last, when the stored volumes are already loaded.
	AudioMixerController::Initialize();
}

void SettingsManager::Load()
{
	if (!SettingsDataAccess::SettingsFileExists())
	{
		LoadDefaults();
		return;
	}
	if (const std::optional<DataParsing::DataNode> settings = SettingsDataAccess::LoadSettings())
	{
		Load(&*settings, true);
	}
	else
	{
		LoadDefaults();
	}
}

void SettingsManager::Load(const DataParsing::DataNode* inHolder, bool inCheckVersion)
{
	if (inHolder == nullptr)
	{
		engine::Log::Error("Settings DataNode == null");
		return;
	}
	// A file without a version reads as -1, which the check treats like any other version.
	const int version = inHolder->FindIntValue(SettingsVersionNode, -1);
	if (inCheckVersion && version != SettingsVersion)
	{
		engine::Log::Warning("Settings version check failed, expected version == " + std::to_string(SettingsVersion) +
		                     " version found == " + std::to_string(version));
		// No endless recursion: `LoadDefaults` calls this method with the check turned off, so a
		// preset needs no matching version.
		LoadDefaults();
		return;
	}
	// Groups are found by name, so their order in the file doesn't matter. One without a node
	// keeps its values.
	m_Controlls.LoadSettings(inHolder->FindNode(ControlsNode));
	m_Audio.LoadSettings(inHolder->FindNode(AudioNode));
	m_Video.LoadSettings(inHolder->FindNode(VideoNode));
	m_Game.LoadSettings(inHolder->FindNode(GameNode));
	LoadLanguageSettings(*inHolder);
}

void SettingsManager::LoadDefaults()
{
	const std::string path = AssetPath + SettingDefaultLoader::Filename();
	// If the preset is missing, the options keep their current values and just the controls are
	// reset.
	if (const std::optional<DataParsing::DataNode> preset = SettingsDataAccess::LoadAsset(path))
	{
		Load(&*preset, false);
	}
	// Replaces controls that the preset may contain.
	Controlls::LoadDefaultTouchControls();
	Controlls::LoadDefaultControls();
}

void SettingsManager::LoadLanguageSettings(const DataParsing::DataNode& inHolder)
{
	const std::string language = inHolder.FindValue(LanguageNode).value_or("");
	// A missing language, or the one already in use, changes nothing and sends no message.
	if (language.empty() || language == TextLocalization::TextBase::CurrentLanguage())
	{
		return;
	}
	TextLocalization::TextBase::SetCurrentLanguage(language);
	// In other scenes the language is set without the message.
	if (engine::Scenes::Active().Name() == "RootMenu")
	{
		TextLocalization::SendOnLocalize();
	}
}

bool SettingsManager::Save()
{
	DataParsing::DataNode settings(RootNode);
	settings.AddInt(SettingsVersionNode, SettingsVersion);
	// The node names must be the ones that `Load` looks up.
	m_Controlls.SaveSettings(&settings.AddNode(ControlsNode));
	m_Audio.SaveSettings(&settings.AddNode(AudioNode));
	m_Game.SaveSettings(&settings.AddNode(GameNode));
	m_Video.SaveSettings(&settings.AddNode(VideoNode));
	settings.AddString(LanguageNode, TextLocalization::TextBase::CurrentLanguage());
	return SettingsDataAccess::Save(settings);
}

} // namespace Settings
