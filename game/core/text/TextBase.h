#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace TextLocalization
{

class LocalizationTableList;
class TextBaseSettings;

// Every visible text of the game, by its key, in the player's language. A table that was downloaded goes before the
// game's own. Whoever changes the language sends "OnLocalize" to the screens; nothing is raised here.
class TextBase
{
public:
	static constexpr const char* DefaultLanguage = "English";

	// Loads the tables when it is first used.
	static TextBase& Instance();

	// None when the key is missing or its text is empty.
	static std::optional<std::string> GetRaw(const std::string& inKey);
	// For texts that must be there: a missing key shows itself as "!NoKey-...".
	static std::string Get(const std::string& inKey, std::string_view inSuffix = {});
	// Asks the game's own tables only: for the key with the suffix, then for the key alone.
	static bool KeyExists(const std::string& inKey, const std::string& inSuffix = {});

	// The id of a language; kept among the preferences. The downloaded table stays in the language in which it was
	// set. A language that the game doesn't have is logged and changes nothing.
	static const std::string& CurrentLanguage();
	static void SetCurrentLanguage(const std::string& inLanguageId);
	static std::optional<std::string> CurrentLanguageName();
	static void SetCurrentLanguageName(const std::string& inLanguageName);

	static std::vector<std::string> AvailableLanguageNames();
	static std::optional<std::string> GetLanguageId(const std::string& inLanguageName);
	static std::optional<std::string> GetLanguageName(const std::string& inLanguageId);
	static bool IsvalidLanguageId(const std::string& inLanguageId) { return GetLanguageName(inLanguageId).has_value(); }

	static std::string CurrentAudioLanguage() { return "English"; }
	static bool UsePlayerPrefs() { return true; }

	// Whether loading a table also tells of every text that is missing in the current language.
	static bool ReportLoadingErrors();
	static void SetReportLoadingErrors(bool inIsReporting);

	// None, and tried again the next time, when they can't be loaded.
	static const TextBaseSettings* Settings();

	// The game's own tables only.
	void Reload();
	// False for a text that is no table: it is logged, and the table before it stays.
	bool SetCdnText(const std::string& inLocText);

private:
	TextBase();
	~TextBase();

	std::unique_ptr<LocalizationTableList> m_MainTable; // none without settings
	std::unique_ptr<LocalizationTableList> m_CdnTable;
};

} // namespace TextLocalization
