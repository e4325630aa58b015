#pragma once

#include <span>

namespace service
{

// Schema migrations: the first one creates the tables, each later one upgrades the file by one version. Never change
// one that a host may have run.
std::span<const char* const> SchemaUpgrades();

} // namespace service
