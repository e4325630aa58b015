/*
 * Looks up texts by key, first in a table downloaded at run time and then in the built-in tables,
 * whose files the settings name. The single instance owns both tables, while the settings, the
 * language and the reporting flag live in function-local statics outside it. A language change is
 * checked against the settings, stored in the preferences and followed by a reload of the built-in
 * tables. Nearly every path goes through Settings(), so its null result has to be handled
 * throughout.
 */
#include "game/core/text/TextBase.h"

#include "game/core/text/LocalizationTable.h"
#include "game/core/text/TextBaseSettings.h"

#include "engine/core/Device.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Storage.h"
#include "engine/core/Unicode.h"

namespace TextLocalization
{

namespace
{

using engine::Log;

// Read in CurrentLanguage and written in SetCurrentLanguage; with another key, a language that the
// player has already stored is no longer found.
constexpr const char* LANGUAGE_PREFERENCE = "Language";

std::optional<TextBaseSettings> LoadSettings()
{
	const std::optional<std::string> text = engine::Resources::Text("TextBaseSettings");
	try
	{
		if (text)
		{
			return TextBaseSettings::DeserializeJson(*text);
		}
	}
	catch (const std::exception& error)
	{
		Log::Error(std::string("Error while loading settings: ") + error.what());
	}
	// Reached when the resource is missing and also after a caught exception, so a broken file
	// logs two messages.
	Log::Information("Can't find settings!");
	return std::nullopt;
}

// ID of the current language; empty until first used.
std::string& TheLanguage()
{
	// CurrentLanguage hands out a reference to this string, so a later change of language shows
	// through references that callers have kept.
	static std::string language;
	return language;
}

bool& IsReporting()
{
	static bool isReporting = false;
	return isReporting;
}

using LanguageInfo = TextBaseSettings::LanguageInfo;

// The two member pointers choose the field to compare and the field to return, so one search
// serves both directions: ID to name and name to ID. With duplicates the first entry wins. Without
// settings the loop body does not run and the result is nullopt.
std::optional<std::string> FindLanguage(std::string LanguageInfo::*inBy, const std::string& inText,
                                        std::string LanguageInfo::*inWanted)
{
	const TextBaseSettings* settings = TextBase::Settings();
	for (std::size_t i = 0; settings != nullptr && i < settings->m_AvailableLanguages.size(); ++i)
	{
		if (settings->m_AvailableLanguages[i].*inBy == inText)
		{
			return settings->m_AvailableLanguages[i].*inWanted;
		}
	}
	return std::nullopt;
}

} // namespace

TextBase& TextBase::Instance()
{
	static TextBase instance;
	return instance;
}

TextBase::TextBase()
{
	if (const TextBaseSettings* settings = Settings())
	{
		m_MainTable =
		    std::make_unique<LocalizationTableList>(LocalizationTableList::FromAssets(settings->m_StandardTextFiles));
	}
	else
	{
		// m_MainTable stays null here, which is why the methods that use it check it first.
		Log::Error("Texture database failure, no settings");
	}
}

// Defined here because the header only declares LocalizationTableList, and unique_ptr needs the
// complete type to delete it.
TextBase::~TextBase() = default;

const TextBaseSettings* TextBase::Settings()
{
	static std::optional<TextBaseSettings> settings;
	// Once loaded, the settings are not assigned again, so the returned pointer stays valid while
	// the program runs.
	if (!settings)
	{
		settings = LoadSettings();
	}
	return settings ? &*settings : nullptr;
}

std::optional<std::string> TextBase::GetRaw(const std::string& inKey)
{
	const TextBase& instance = Instance();
	// The order gives the downloaded table its precedence.
	for (const LocalizationTableList* table : {instance.m_CdnTable.get(), instance.m_MainTable.get()})
	{
		const std::string* text = table != nullptr ? (*table)[inKey] : nullptr;
		// An empty text counts as missing, so an empty cell in the downloaded table falls through
		// to the built-in text.
		if (text != nullptr && !text->empty())
		{
			return *text;
		}
	}
	return std::nullopt;
}

std::string TextBase::Get(const std::string& inKey, std::string_view inSuffix)
{
	const std::optional<std::string> text = GetRaw(inKey);
	// The suffix is added to the text, not to the key as in KeyExists. If "Hi" is stored under
	// "Greet", the suffix "!" gives "Hi!"; if the key is missing, the result is "!NoKey-Greet"
	// without the suffix.
	return text ? *text + std::string(inSuffix) : "!NoKey-" + inKey;
}

bool TextBase::KeyExists(const std::string& inKey, const std::string& inSuffix)
{
	const LocalizationTableList* table = Instance().m_MainTable.get();
	return table != nullptr && (table->KeyExists(inKey + inSuffix) || table->KeyExists(inKey));
}

const std::string& TextBase::CurrentLanguage()
{
	std::string& language = TheLanguage();
	if (language.empty())
	{
		language = engine::Preferences::Text(LANGUAGE_PREFERENCE, engine::Device::Facts().Language);
	}
	return language;
}

void TextBase::SetCurrentLanguage(const std::string& inLanguageId)
{
	if (!IsvalidLanguageId(inLanguageId))
	{
		Log::Error("Unsupported language " + inLanguageId);
	}
	else if (inLanguageId != CurrentLanguage())
	{
		// The language must change before Reload, so that loading code which asks CurrentLanguage
		// gets the new one. Choosing the current language again does not come this far and costs
		// no reload.
		TheLanguage() = inLanguageId;
		engine::Preferences::SetText(LANGUAGE_PREFERENCE, inLanguageId);
		Instance().Reload();
	}
}

std::optional<std::string> TextBase::CurrentLanguageName()
{
	return GetLanguageName(CurrentLanguage());
}

void TextBase::SetCurrentLanguageName(const std::string& inLanguageName)
{
	if (const std::optional<std::string> id = GetLanguageId(inLanguageName))
	{
		SetCurrentLanguage(*id);
	}
	else
	{
		Log::Error("Unsupported language " + inLanguageName);
	}
}

std::vector<std::string> TextBase::AvailableLanguageNames()
{
	std::vector<std::string> names;
	const TextBaseSettings* settings = Settings();
	for (std::size_t i = 0; settings != nullptr && i < settings->m_AvailableLanguages.size(); ++i)
	{
		names.push_back(settings->m_AvailableLanguages[i].m_LanguageName);
	}
	return names;
}

std::optional<std::string> TextBase::GetLanguageId(const std::string& inLanguageName)
{
	return FindLanguage(&LanguageInfo::m_LanguageName, inLanguageName, &LanguageInfo::m_LanguageId);
}

std::optional<std::string> TextBase::GetLanguageName(const std::string& inLanguageId)
{
	return FindLanguage(&LanguageInfo::m_LanguageId, inLanguageId, &LanguageInfo::m_LanguageName);
}

bool TextBase::ReportLoadingErrors()
{
	return IsReporting();
}

void TextBase::SetReportLoadingErrors(bool inIsReporting)
{
	IsReporting() = inIsReporting;
}

void TextBase::Reload()
{
	if (m_MainTable)
	{
		m_MainTable->Reload();
	}
}

bool TextBase::SetCdnText(const std::string& inLocText)
{
	try
	{
		// The new table is complete before it is assigned, so an exception leaves the old one in
		// place. The byte order mark is removed first, since it would otherwise become part of the
		// table's first cell.
		m_CdnTable = std::make_unique<LocalizationTableList>(
		    LocalizationTableList::FromStrings({std::string(engine::StripBom(inLocText))}));
		return true;
	}
	catch (const std::exception& error)
	{
		Log::Error(std::string("The downloaded texts are no table: ") + error.what());
		return false;
	}
}

} // namespace TextLocalization
