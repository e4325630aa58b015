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

// Localization: all visible texts of the game by key, in the player's language. A downloaded table takes precedence
// over the built-in ones. No event is raised here: after changing the language, call SendOnLocalize to update the
// screens.
class TextBase
{
public:
	static constexpr const char* DefaultLanguage = "English";

	// Loads the tables on first use.
	static TextBase& Instance();

	// Returns nullopt if the key is missing or its text is empty.
	static std::optional<std::string> GetRaw(const std::string& inKey);
	// For texts that must exist. Returns "!NoKey-..." for a missing key.
	static std::string Get(const std::string& inKey, std::string_view inSuffix = {});
	// Searches the built-in tables only: for the key with the suffix, then for the key alone.
	static bool KeyExists(const std::string& inKey, const std::string& inSuffix = {});

	// ID of the language, stored in the preferences. The downloaded table keeps the language in which it was set.
	// Unsupported languages are logged and change nothing.
	static const std::string& CurrentLanguage();
	static void SetCurrentLanguage(const std::string& inLanguageId);
	static std::optional<std::string> CurrentLanguageName();
	static void SetCurrentLanguageName(const std::string& inLanguageName);

	static std::vector<std::string> AvailableLanguageNames();
	static std::optional<std::string> GetLanguageId(const std::string& inLanguageName);
	static std::optional<std::string> GetLanguageName(const std::string& inLanguageId);
	static bool IsvalidLanguageId(const std::string& inLanguageId) { return GetLanguageName(inLanguageId).has_value(); }

	static std::string CurrentAudioLanguage() { return "English"; }

	// Whether loading a table also logs every text that is missing in the current language.
	static bool ReportLoadingErrors();
	static void SetReportLoadingErrors(bool inIsReporting);

	// Returns nullptr if the settings can't be loaded, and tries again the next time.
	static const TextBaseSettings* Settings();

	// Reloads the built-in tables only.
	void Reload();
	// Returns false if the text is not a table; then it is logged, and the previous table stays.
	bool SetCdnText(const std::string& inLocText);

	// --- Not called yet ---
	static bool UsePlayerPrefs() { return true; }

private:
	TextBase();
	~TextBase();

	std::unique_ptr<LocalizationTableList> m_MainTable; // nullptr without settings
	std::unique_ptr<LocalizationTableList> m_CdnTable;
};

} // namespace TextLocalization
