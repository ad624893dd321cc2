/*
 * Fills a supporter's cell from its data, leaving level and colour to the base class.
 */
#include "ui/kit/icons/SupporterIconView.h"

#include "domain/data/companion/DataCharacterSupporter.h"
#include "ui/kit/UIExtensionIcons.h"

Task<> SupporterIconView::InitializeAsync(Ref<DataCharacterSupporter> data) {
  UIExtension::LoadIcon(_icon, data);
  ShowCompanion(data->Level(), data->Color());
  co_return;
}
