#pragma once

void RegisterEquipmentTypes();
