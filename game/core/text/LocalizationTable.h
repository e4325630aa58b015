#pragma once

#include <string>
#include <unordered_map>
#include <vector>

namespace TextLocalization
{

// One file of texts: a column of keys headed "KEYID" and a column for each language. Only the current language's
// texts are kept, English ones where it has none.
class LocalizationTable
{
public:
	enum class SourceTableType
	{
		CsvResource, // a text of the game data
		CsvFile,     // one of the player's own files
		TsvString    // the table itself
	};

	std::unordered_map<std::string, std::string> Values;

	// A missing file or a wrong header is logged and leaves the table empty.
	static LocalizationTable FromAsset(std::string inAssetName);
	static LocalizationTable FromFile(std::string inFileName);
	// Throws when the text has no delimiter at all.
	static LocalizationTable FromString(std::string inFileString);

	// Reads the source again, in the language that is current now.
	void Reload();
	bool KeyExists(const std::string& inKey) const { return Values.contains(inKey); }
	// None for a key that the table does not hold.
	const std::string* operator[](const std::string& inKey) const;

private:
	LocalizationTable(SourceTableType inType, std::string inSource);

	std::string SourceDescription() const;
	void Fill(const std::vector<std::vector<std::string>>& inRows);

	SourceTableType m_SourceType;
	std::string m_Source;
};

// Several tables as one; where two hold a key, the later one counts.
class LocalizationTableList
{
public:
	static LocalizationTableList FromAssets(const std::vector<std::string>& inAssets);
	static LocalizationTableList FromFiles(const std::vector<std::string>& inFileNames);
	static LocalizationTableList FromStrings(const std::vector<std::string>& inFileStrings);

	void Reload();
	bool KeyExists(const std::string& inKey) const { return (*this)[inKey] != nullptr; }
	const std::string* operator[](const std::string& inKey) const;

private:
	LocalizationTableList(const std::vector<std::string>& inSources, LocalizationTable (*inMake)(std::string));

	void Merge();

	std::unordered_map<std::string, std::string> m_Values;
	std::vector<LocalizationTable> m_Tables;
};

} // namespace TextLocalization
