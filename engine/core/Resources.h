#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>

namespace engine
{

// A text file of the game data.
struct TextResource
{
	std::string Text;
};

// Loads a resource of type T: by its static function `std::shared_ptr<T> LoadResource(const std::string&)`, unless this
// template is specialised for it.
template <class T>
struct ResourceLoader
{
	static std::shared_ptr<T> Load(const std::string& inPath) { return T::LoadResource(inPath); }
};
template <>
struct ResourceLoader<TextResource>
{
	static std::shared_ptr<TextResource> Load(const std::string& inPath);
};

// Resource cache: loads the game's data by case-sensitive path without extension, and by type. Each resource is read
// once and shared. Missing ones are returned as nullptr or std::nullopt.
class Resources
{
public:
	template <class T>
	static std::shared_ptr<T> Load(const std::string& inPath)
	{
		return std::static_pointer_cast<T>(
		    LoadCached(typeid(T), inPath, [&] { return std::shared_ptr<void>(ResourceLoader<T>::Load(inPath)); }));
	}

	static std::optional<std::string> Text(const std::string& inPath);

	// The folder of the game's data. Searched in the folders above the program unless it is set.
	static const std::string& DataFolder();
	static void SetDataFolder(std::string inFolder);
	// Returns DATA/PATH + the first of the endings for which a file exists.
	static std::optional<std::string> FindFile(const std::string& inPath,
	                                           std::initializer_list<std::string_view> inEndings);
	// Whether there is a file of that path, with any extension.
	static bool Exists(const std::string& inPath);
	// Removes all resources from the cache that are not in use. Parsed templates stay.
	static void UnloadUnused();
	// Removes a single resource from the cache if it is not in use.
	template <class T>
	static void UnloadIfUnused(const std::string& inPath)
	{
		UnloadCached(typeid(T), inPath);
	}

	// Adds another folder of resources. Returns the prefix of their paths.
	static std::string AddFolder(std::string inFolder);

private:
	static std::shared_ptr<void> LoadCached(std::type_index inType, const std::string& inPath,
	                                        const std::function<std::shared_ptr<void>()>& inLoad);
	static void UnloadCached(std::type_index inType, const std::string& inPath);
};

} // namespace engine
