/*
 * Lets purchases of the same pass follow one another and reads them back as models. `Add` sets the
 * start of a new purchase to the end of the last one, so a creation time can lie in the future.
 * `GetRunning` gives that queue in order of ending, and the lookups by id and `GetEnd` take its
 * two ends. Bonuses go by pass, not by purchase.
 */
#include "domain/userdata/buff/UserMonthlyFeeUseCase.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/shop/DataMonthlyFee.h"
#include "domain/userdata/buff/UserMonthlyFeeModel.h"
#include "domain/userdata/buff/UserMonthlyFeeRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "master/shop/MonthlyFeeMaster.h"

UserMonthlyFeeUseCase::UserMonthlyFeeUseCase() : _repository(App::Repository()->MonthlyFee()) {}

List<Ref<UserMonthlyFeeModel>> UserMonthlyFeeUseCase::GetAll() const { return GetAllSince(App::Ntp()->UtcNow()); }

List<Ref<UserMonthlyFeeModel>> UserMonthlyFeeUseCase::GetAllSince(DateTime time) const {
  List<Ref<UserMonthlyFeeModel>> passes;
  for (auto& entity : _repository->GetAll()) {
    auto pass = GetModel(entity);
    // A pass that ends exactly at `time` is already over.
    if (!pass || pass->EndTime() <= time) continue;
    // Each id is kept once, so two purchases of one pass don't double its bonuses. The later start
    // takes the place of the earlier one in the list; at equal starts the first found stays.
    auto same = std::ranges::find(passes.Items(), pass->Id(), [](auto& other) { return other->Id(); });
    if (same == passes.Items().end()) {
      passes.Add(pass);
    } else if (pass->CreateTime() > (*same)->CreateTime()) {
      *same = pass;
    }
  }
  return passes;
}

List<Ref<DataAccountSkill>> UserMonthlyFeeUseCase::GetAccountSkills() const {
  return GetAccountSkillsSince(App::Ntp()->UtcNow());
}

List<Ref<DataAccountSkill>> UserMonthlyFeeUseCase::GetAccountSkillsSince(DateTime time) const {
  List<Ref<DataAccountSkill>> skills;
  for (auto& pass : GetAllSince(time)) skills.AddRange(pass->Data()->Skills());
  return skills;
}

List<Ref<UserMonthlyFeeModel>> UserMonthlyFeeUseCase::GetRunning(int32_t id) const {
  List<Ref<UserMonthlyFeeModel>> passes;
  for (auto& entity : _repository->GetAll()) {
    auto pass = entity->Id == id ? GetModel(entity) : nullptr;
    // A purchase whose start is still ahead also passes, because `IsActive` looks only at the end.
    if (pass && pass->IsActive()) passes.Add(pass);
  }
  passes.SortBy([](auto& pass) { return pass->EndTime().Ticks(); });
  return passes;
}

Ref<UserMonthlyFeeModel> UserMonthlyFeeUseCase::GetModel(int32_t id) const {
  const auto running = GetRunning(id);
  // The first in the queue ends soonest, so it is used up before those behind it. With an empty
  // queue, the latest ended purchase is shown.
  return running.empty() ? GetModel(_repository->GetById(id)) : running.First();
}

DateTime UserMonthlyFeeUseCase::GetEnd(int32_t id) const {
  const auto running = GetRunning(id);
  return running.empty() ? App::Ntp()->UtcNow() : running.Last()->EndTime();
}

Ref<UserMonthlyFeeModel> UserMonthlyFeeUseCase::GetModel(const Ref<UserMonthlyFeeEntity>& entity) const {
  auto master = entity ? MonthlyFeeMaster::Get(entity->Id) : nullptr;
  return master ? New<UserMonthlyFeeModel>(entity, New<DataMonthlyFee>(master)) : nullptr;
}

uint32_t UserMonthlyFeeUseCase::Add(int32_t id) const {
  auto entity = New<UserMonthlyFeeEntity>();
  entity->Id = id;
  // If the last purchase ends on 10 June, a new one of 30 days starts then and ends on 10 July.
  entity->CreateTimeStamp = GetEnd(id).Ticks();
  return _repository->Add(entity);
}

void UserMonthlyFeeUseCase::Set(const Ref<UserMonthlyFeeEntity>& entity) const { _repository->Set(entity); }

void UserMonthlyFeeUseCase::Update(const Ref<UserMonthlyFeeModel>& model) const { Set(model->ToEntity()); }

bool UserMonthlyFeeUseCase::Remove(const Ref<UserMonthlyFeeModel>& model) const {
  // The repository removes by uid, so a freshly made record serves as well as the stored one.
  return _repository->Remove(model->ToEntity());
}
