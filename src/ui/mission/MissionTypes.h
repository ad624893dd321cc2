#pragma once

void RegisterMissionTypes();
