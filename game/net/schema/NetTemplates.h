#pragma once

#include <string>
#include <vector>

// The IDs by which entities are created: `Network::Instantiate(NetTemplates::NetPlayerState, token)`.
namespace NetTemplates
{

#define TEMPLATE(Id, Name) inline constexpr int Name = Id;
#include "game/net/schema/table/Templates.inc"
#undef TEMPLATE

struct Entry
{
	int Id;
	std::string Name;
};
const std::vector<Entry>& All();

// Registers the templates, which are in data/templates/Entities, with the network layer. Call it once per process.
void Register();

} // namespace NetTemplates
