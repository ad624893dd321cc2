/*
 * Finds the recovery row by its key; both items stay unset until their setters are called.
 */
#include "domain/data/timer/DataRecovery.h"

#include "master/shop/RecoveryMaster.h"

DataRecovery::DataRecovery(const std::string& key) : _master(RecoveryMaster::Get(key)) {}
