#pragma once

#include <string>
#include <unordered_map>
#include <vector>

namespace TextLocalization
{

// One file of translations: a column of keys headed "KEYID", and a column per language. Only the current language is
// loaded, with English as fallback.
class LocalizationTable
{
public:
	enum class SourceTableType
	{
		CsvResource, // a text of the game data
		CsvFile,     // a file of the player
		TsvString    // the table itself
	};

	std::unordered_map<std::string, std::string> Values;

	// Log a missing file or a wrong header, and leave the table empty.
	static LocalizationTable FromAsset(std::string inAssetName);
	static LocalizationTable FromFile(std::string inFileName);
	// Throws if the text has no delimiter at all.
	static LocalizationTable FromString(std::string inFileString);

	// Reads the source again, in the current language.
	void Reload();
	bool KeyExists(const std::string& inKey) const { return Values.contains(inKey); }
	// Returns nullptr if the table lacks the key.
	const std::string* operator[](const std::string& inKey) const;

private:
	LocalizationTable(SourceTableType inType, std::string inSource);

	std::string SourceDescription() const;
	void Fill(const std::vector<std::vector<std::string>>& inRows);

	SourceTableType m_SourceType;
	std::string m_Source;
};

// Several tables as one. If two contain the same key, the later one counts.
class LocalizationTableList
{
public:
	static LocalizationTableList FromAssets(const std::vector<std::string>& inAssets);
	static LocalizationTableList FromStrings(const std::vector<std::string>& inFileStrings);

	void Reload();
	bool KeyExists(const std::string& inKey) const { return (*this)[inKey] != nullptr; }
	const std::string* operator[](const std::string& inKey) const;

	// --- Not called yet ---
	static LocalizationTableList FromFiles(const std::vector<std::string>& inFileNames);

private:
	LocalizationTableList(const std::vector<std::string>& inSources, LocalizationTable (*inMake)(std::string));

	void Merge();

	std::unordered_map<std::string, std::string> m_Values;
	std::vector<LocalizationTable> m_Tables;
};

} // namespace TextLocalization
