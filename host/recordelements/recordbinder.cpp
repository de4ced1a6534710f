#include "host/recordelements/recordbinder.h"

#include "host/commonkit/datetype.h"

void RecordBinder::GetVoidStar(const std::function<void(const void*)>& use) const {
    const EdListRow& row = m_record.Values();
    switch (m_field.kind) {
        case EdListValue::kText: {
            Util::TString text = row.Text(m_field);
            return use(&text);
        }
        case EdListValue::kMoney:
        case EdListValue::kQuantity:
        case EdListValue::kPercent: {
            BalType value = row.Balance(m_field);
            return use(&value);
        }
        case EdListValue::kRecord: {
            EdListTag* list = m_field.list ? EdListTypeToList(m_field.list) : m_record.GetList();
            std::unique_ptr<CAbstractEdListElement> element(
                EdListInstantiateClass(list, int32_t(row.Number(m_field))));
            return use(element.get());
        }
        default: {  // dates too are their numbers
            int32_t number = int32_t(row.Number(m_field));
            return use(&number);
        }
    }
}

int32_t RecordBinder::GetValueSize() const {
    switch (m_field.kind) {
        case EdListValue::kText:
            return sizeof(Util::TString);
        case EdListValue::kMoney:
        case EdListValue::kQuantity:
        case EdListValue::kPercent:
            return sizeof(BalType);
        default:
            return sizeof(int32_t);
    }
}

BoundType RecordBinder::GetValueType() const {
    return m_field.kind == EdListValue::kRecord ? BoundType::kRecord : BoundType::kPlain;
}

HRESULT RecordBinder::SetVoidStar(const void* value, CBFunctor0) {
    switch (m_field.kind) {
        case EdListValue::kText:
            m_record.PutText(m_field, *static_cast<const Util::TString*>(value));
            break;
        case EdListValue::kMoney:
        case EdListValue::kQuantity:
        case EdListValue::kPercent:
            m_record.PutBalance(m_field, *static_cast<const BalType*>(value));
            break;
        case EdListValue::kRecord:
            m_record.PutNumber(m_field, static_cast<const CAbstractEdListElement*>(value)->GetRecNum());
            break;
        default:
            m_record.PutNumber(m_field, *static_cast<const int32_t*>(value));
    }
    return kOk;
}
